#pragma once

#include <vector>

class QToolBar;
class QToolButton;
class TAction;
class TForm;

// The tools of an order to a supplier, each with its picture. Called again when a part has added its own.
void GivePictures(TForm& Window);

// A tool with others behind its arrow.
QToolButton* PutBehind(TAction& Tool, const std::vector<TAction*>& Others, QToolBar& Tools);
