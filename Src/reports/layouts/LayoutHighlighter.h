#pragma once

#include <QSyntaxHighlighter>

// Colours the text of a layout: its words, texts in quotes, the values inside them, remarks.
class TLayoutHighlighter : public QSyntaxHighlighter {
public:
    using QSyntaxHighlighter::QSyntaxHighlighter;

protected:
    void highlightBlock(const QString& Text) override;
};
