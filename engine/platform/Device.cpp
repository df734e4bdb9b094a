#include "engine/platform/Device.h"
