#pragma once

#include "Platform/forms/Form.h"
#include "Tests/Folders.h"

#include <QCoreApplication>
#include <QDir>
#include <QLayout>
#include <QRegularExpression>

#include <gtest/gtest.h>

// Programs that take pictures use the smallest screen.
inline const bool IsOnSmallestScreen = qputenv("QT_QPA_PLATFORM", SmallestScreen());

// Pictures of windows in a folder of the build. Each window has one picture, the latest.
class TAlbum {
public:
    explicit TAlbum(const QString& Name) : FFolder(BuildPath("shots/" + Name))
    {
        FFolder.removeRecursively();
        FFolder.mkpath(".");
    }

    // The name of a window's picture. Where a class makes many different windows, their titles are used.
    static QString NameOf(const QWidget& Window)
    {
        static const QStringList Generic = {"TForm",        "TTVNForm",        "TGridForm",
                                            "TDVDialogFrm", "TFreeFormDialog", "TOrvelMessageForm"};
        const QString Name =
            Window.objectName().isEmpty() ? Window.metaObject()->className() : Window.objectName();
        return Generic.contains(Name)
                   ? Name + ' ' + Window.windowTitle().remove(QRegularExpression(R"([/\\:*?"<>|])"))
                   : Name;
    }

    void Keep(QWidget& Window, const QString& Suffix = {}) const
    {
        QCoreApplication::sendPostedEvents(nullptr, QEvent::LayoutRequest);
        if (Window.layout())
            Window.layout()->activate();
        EXPECT_TRUE(Window.grab().save(FFolder.filePath(NameOf(Window) + Suffix + ".png")));
    }

private:
    QDir FFolder;
};
