#pragma once

namespace Engine {

// Private to this room: who is inside which trigger and who touches whom, told to both when it begins, and
// for triggers when it ends. What a listener destroys is told nothing further.
class Meetings {
public:
    static void Find();
    static void Clear();
};

}  // namespace Engine
