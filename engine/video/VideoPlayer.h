#pragma once

#include <memory>

#include "engine/object/Callback.h"
#include "engine/object/Component.h"
#include "engine/render/Texture.h"

namespace Engine {

// Shows a film in a texture, which it fills whatever the film's own size. Without sound: the game's films are silent.
class VideoPlayer : public Component {
    LAMPLIT_OBJECT(VideoPlayer, (Component), address, loop, target, Play, Stop, Prepare)

public:
    VideoPlayer();
    ~VideoPlayer() override;

    std::string address;  // a file, or an asset's address
    bool loop = false;
    Pin<Texture> target;

    Event<> onPrepared;  // in a later frame than Prepare; never for a film that cannot be read
    Event<> onEnded;     // of a film that doesn't loop

    void Prepare();
    void Play();  // prepares first when needed
    void Stop();
    bool isPrepared() const;
    bool isPlaying() const { return playing; }

    void OnFrame() override;
    void OnDisabled() override;

private:
    struct Film;
    std::unique_ptr<Film> film;
    bool playing = false;
};

void AddVideoClasses();

}  // namespace Engine
