#include "game/props/PropsClasses.h"

#include "game/props/WayProp.h"

void AddPropsClasses() {
    Classes::Add<WayProp>();
}
