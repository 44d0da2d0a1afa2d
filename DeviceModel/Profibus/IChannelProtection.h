#pragma once

// What the modules need to know of the process channels that are made from them.
class IChannelProtection {
public:
    virtual ~IChannelProtection() = default;

    // Whether the frame has assigned a channel, so that the module configuration has to stay.
    virtual bool IsAnyChannelProtected() = 0;
};
