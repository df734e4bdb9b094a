#pragma once

void AddFlowClasses();  // the classes of this room that content may name, its battle systems and steps of the
                        // start
