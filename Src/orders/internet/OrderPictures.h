#pragma once

#include <vector>

class QToolBar;
class QToolButton;
class TAction;
class TForm;

// Gives the tools of an order to a supplier their pictures.
// Call it again when a part has added tools of its own.
void GivePictures(TForm& Window);

// Makes a tool that has other ones behind its arrow.
QToolButton* PutBehind(TAction& Tool, const std::vector<TAction*>& Others, QToolBar& Tools);
