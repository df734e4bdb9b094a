#pragma once

// For developers: three quick taps on a monster switch its log.
class TapAid {
public:
    static void Update();
};
