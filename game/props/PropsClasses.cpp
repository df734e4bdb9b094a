#include "game/props/PropsClasses.h"

#include "game/props/LookPoint.h"
#include "game/props/WayProp.h"

void AddPropsClasses() {
    Classes::Add<LookPoint>();
    Classes::Add<WayProp>();
}
