#pragma once

#include "Src/main-window/menu/MainItem.h"

// The table of all that the program can do: its menus, top to bottom.
const std::vector<TMainItem>& MainMenu();

// What stands in no menu: the toolbar, the quick access and other windows run it.
const std::vector<TMainItem>& OtherItems();

// The large toolbar, left to right. An empty name is a
// separator. Notices come behind it and show when there is news.
struct TToolItem {
    const char* Name;
    const char* Text;    // a word or two below the picture
    const char* Picture; // of ToolIcons.h
    const char* Hint;
    bool IsNotice = false;
    bool IsRare = false; // the first to lose its text where there is little room
};
const std::vector<TToolItem>& MainToolbar();
