#pragma once

#include <QString>

class TForm;

// What every subsystem may ask of the main window, which stands above them all. Null in programs without one.
class IMainWindow {
public:
    virtual ~IMainWindow() = default;

    // Shows the form as a child and frees it when it closes. Its name is that of the window: a child that is
    // open already is brought forward instead.
    virtual void ShowMDIChild(TForm* Form) = 0;
    virtual bool ShowMDIChildByName(const QString& Name) = 0; // false when none is open
    virtual TForm* FindMDIChildByName(const QString& Name) const = 0;

    // A long operation in the status bar; the user can't work meanwhile.
    virtual void BeginProgress(const QString& Text) = 0;
    virtual void SetProgress(int Percent) = 0;
    virtual void EndProgress() = 0;
};

inline IMainWindow* MainWindow = nullptr;
