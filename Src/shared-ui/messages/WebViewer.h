#pragma once

#include <QString>

// Shows web pages in the maker's viewer: a program of its own, which is fetched with its Java runtime when it
// is first needed. It reads what to show from one small file and leaves its answer in another. The user is
// told of every failure.
class TWebViewer {
public:
    TWebViewer(); // for the viewer that lies beside our program
    explicit TWebViewer(const QString& ToolsFolder) : FTools(ToolsFolder) {}

    QString Title;
    bool HasBottomPanel = false;
    bool Wait = true; // until the user closes it; only then is there an answer

    // True when the user has finished there with success.
    bool ShowWebContent(const QString& Address, const QString& Encoding = {});
    bool ShowHTMLContent(const QString& HTML);

    QString ResultURL; // the page on which he ended

private:
    bool EnsureReady() const;
    QString NewWorkFile(const QString& Extension,
                        const QString& Content) const; // empty when it can't be made
    bool TakeAnswer(const QString& FileName);

    QString FTools;
};
