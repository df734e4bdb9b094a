#pragma once

class PanelScreen;

// What stands on the developers' panel.
class Sections {
public:
    static void Listen();  // from now on to the log, which the panel shows whenever it is opened
    static void Show(PanelScreen& panel);
};
