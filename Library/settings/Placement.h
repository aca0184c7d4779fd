#pragma once

#include "Library/settings/FormStore.h"

// Where a window stands, as values of a key: "Left", "Top", "Width" and "Height" of its normal size, even
// when it is minimised or maximised, and its "State". A window that can't be resized keeps the size that its
// content asks for.
void StorePlace(const QWidget& Form, TSettings& R, TStoredFormProps Props);

// A size of 0 is the window's own. Without a stored place the window opens in the middle of the main window,
// or of the screen; a place that lies off the screen is moved onto it.
void RestorePlace(QWidget& Form, const TSettings& R, TStoredFormProps Props, QSize DefaultSize);
