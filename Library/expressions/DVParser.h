#pragma once

#include <QString>

enum TDVTokenKind : uchar {
    ttNone = 0,
    ttOperator = 2,
    ttNumber,
    ttIdentifier,
    ttString,
    ttSymbol,
    ttComment,
    ttFunction,
    ttParameter, // @name
    ttAssign,
};

// Cuts the text of a filter expression into tokens. Only Latin letters make words; Cyrillic belongs in
// strings. A string stands in single or double quotes and cannot hold its own quote. Comments are tokens: //
// to the end of the line, /* */ and { }.
class TDVParser {
public:
    void SetText(const QString& Text);
    const QString& Text() const { return FText; }
    void Restart();

    void NextToken(); // at the end the last token stays

    const QString& Token() const { return FToken; } // without quotes and comment signs
    TDVTokenKind TokenKind() const { return FKind; }
    double Number() const { return FNumber; }
    bool AtEnd() const { return FPosition >= FText.size(); }
    QChar NextChar() const { return AtEnd() ? QChar() : FText[FPosition]; } // the first behind the token

    // Places in the tables of words; 0 for a word that isn't there.
    static uchar OperatorIndex(const QString& Word);
    static uchar FunctionIndex(const QString& Word);

private:
    void Advance();
    void SkipSpaces();
    void ReadToken();
    bool ReadComment();
    void ReadString();
    void ReadNumber();
    void ReadHexNumber();
    void ReadOperator();
    void ReadWord();
    bool StartsSignedNumber() const;
    QChar CharBehind() const; // the next character behind the current one that is no space
    template <typename T>
    QString TakeWhile(T Belongs);

    QString FText;
    qsizetype FPosition = 0;
    QString FToken;
    TDVTokenKind FKind = ttNone;
    double FNumber = 0;
    QString FPreviousToken; // comments don't count
    TDVTokenKind FPreviousKind = ttNone;
};
