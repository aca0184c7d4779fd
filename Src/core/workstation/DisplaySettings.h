#pragma once

class QString;
class QWidget;

// The letters of all windows, larger by this factor (1.3 for 130 %), and those of the grids in points; 0
// gives grids the same as everything else. Open windows follow.
void ApplyDisplaySettings(double Scale, double GridFontSize = 0);

// A short explanation at a control; the next key or click takes it away.
void ShowHelpBalloon(QWidget& Control, const QString& Text);
