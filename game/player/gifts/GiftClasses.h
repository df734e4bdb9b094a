#pragma once

void AddGiftClasses();
