#pragma once

class QMenu;
class TMainActions;

// Adds to the menu of a modal window what must stay within reach meanwhile: selling, reports and help.
void MirrorMainMenu(const TMainActions& Actions, QMenu& Mirror);
