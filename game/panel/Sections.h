#pragma once

class PanelScreen;

// What stands on the developers' panel.
class Sections {
public:
    static void Show(PanelScreen& panel);
};
