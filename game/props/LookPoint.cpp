#include "game/props/LookPoint.h"

#include "framework/core/ObjectPool.h"

void LookPoint::Reach(bool near, const Told& callback) {
    isNear = near;
    onLookPoint(near, Ref<LookPoint>(this), callback);
    if (!near && uiNode) ObjectPool::ReturnToPool(dynamic_cast<IPoolObject*>(uiNode.Get()));
}
