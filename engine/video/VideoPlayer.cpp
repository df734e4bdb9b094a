#include "engine/video/VideoPlayer.h"
