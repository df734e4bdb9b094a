#pragma once

#include "framework/core/values/Flags.h"
#include "framework/data/Channel.h"

namespace Engine {
class Selectable;
}

namespace Module {

LAMPLIT_DEFINE_ENUM(UIButtonFlag, None, NoAudio, Analystics)
LAMPLIT_FLAGS(UIButtonFlag)

LAMPLIT_DEFINE_ENUM(NoChannelLogical, None, Hide, Uninteractive)

// What every control of a screen has besides its look.
struct ButtonConfig {
    LAMPLIT_DESCRIBE(ButtonConfig, (), flag, audio, channel, logical)
    UIButtonFlag flag = UIButtonFlag::None;
    std::string audio;                                  // of a click; empty: the common one
    ChannelType channel = ChannelType(-1);              // the shops whose build has it
    NoChannelLogical logical = NoChannelLogical::None;  // what becomes of it in others

    bool isAllowed() const { return Channel::HasChannel(channel); }
    bool Admit(Selectable& control) const;     // false: it is not allowed, and hidden or out of use
    void Tell(const std::string& name) const;  // analytics, if set
    void Sound();
};

class IButtonConfig {
public:
    virtual ~IButtonConfig() = default;
    virtual const ButtonConfig& config() const = 0;
};

}  // namespace Module
