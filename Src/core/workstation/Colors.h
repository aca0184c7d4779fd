#pragma once

#include <QColor>

// Colours as settings and tables keep them: red in the lowest byte, then green and blue. The two below zero
// stand for what the system's colours are.
constexpr int clWindowText = static_cast<int>(0xFF000008);
constexpr int clInfoBk = static_cast<int>(0xFF000018);

QColor ToQColor(int Color);
int FromQColor(const QColor& Color);
