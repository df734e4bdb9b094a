#pragma once

#include <future>
#include <memory>

#include "engine/object/Callback.h"
#include "engine/object/Component.h"
#include "engine/render/Texture.h"

namespace Engine {

class Film;

// Shows a film in a texture, which it fills whatever the film's own size, in unscaled time. The game's films
// are silent. The next picture is made ready beside the game.
class VideoPlayer : public Component {
    LAMPLIT_OBJECT(VideoPlayer, (Component), address, loop, target, Play, Stop, Prepare)

public:
    VideoPlayer();
    ~VideoPlayer() override;

    std::string address;  // an asset's, or a file
    bool loop = false;
    Pin<Texture> target;

    Event<> onPrepared;  // in a later frame than Prepare; never for a film that can't be read
    Event<> onEnded;     // of a film that doesn't loop

    void Prepare();
    void Play();  // prepares first when needed
    void Stop();
    bool isPrepared() const { return prepared; }
    bool isPlaying() const { return playing; }

    void OnFrame() override;
    void OnDisabled() override;

private:
    void MakeNext(bool again);

    std::unique_ptr<Film> film;  // with the next picture to show; empty while that is made
    std::future<std::unique_ptr<Film>> making;
    bool prepared = false, playing = false;
    double clock = 0;
    uint64_t begun = 0;  // the frame of Prepare
};

void AddVideoClasses();

}  // namespace Engine
