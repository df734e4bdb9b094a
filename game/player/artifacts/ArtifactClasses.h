#pragma once

void AddArtifactClasses();
