#pragma once

#include <QTextBrowser>

// A page from outside: nothing in it runs, is fetched or leads anywhere.
class TSealedBrowser : public QTextBrowser {
public:
    TSealedBrowser() { setOpenLinks(false); }

    // An empty answer, not none: with none the document would look for the file itself.
    QVariant loadResource(int, const QUrl&) override { return QByteArray(""); }
};
