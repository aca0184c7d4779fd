#pragma once

#include "Platform/xml/XMLDocument.h"

#include <QStringList>

// How a program writes numbers, dates and flags.
struct TValueStyle {
    const char* Date = "dd.MM.yyyy";
    bool WrongDateIsNone = false; // else it is a fault of the row
    bool EmptyIsNull = false;     // else an empty number or date is a fault, too
    bool HasWordFlags = false; // "True" and "False", also cut short; else "1" is true, and all others aren't
};

inline constexpr char WholeRow[] = "."; // in place of a tag: all that the row has between its own tags

// Reads the rows that another program wrote, one after the other. Each way of writing them is a class.
class TRowReader {
public:
    explicit TRowReader(const QString& FileName) : FFileName(FileName) {}
    virtual ~TRowReader() = default;
    TRowReader(const TRowReader&) = delete;

    TValueStyle Style;

    virtual void Restart() = 0;
    virtual bool Next() = 0; // false behind the last row
    // What stands under a tag or an attribute, or at a place
    // ("7"); null where the row has nothing of that name.
    virtual QString Text(const char* From) const = 0;
    virtual int Entries() const { return 0; } // number of values, where only their places tell them apart

    const QString& FileName() const { return FFileName; }
    int No() const { return FNo; } // the line in which the row begins, from 1
    virtual qint64 Done() const = 0;
    virtual qint64 Total() const = 0;

protected:
    QString FFileName;
    int FNo = 0;
};

// How a text ends: with a line that says so ("EOF" or "КРАЙ"), else behind a line or within one; a text
// within a line was cut off.
enum class ETextEnd { Closed, BehindLine, WithinLine };

// A text in Windows-1251.
class TTextRows : public TRowReader {
public:
    explicit TTextRows(const QString& FileName);

    const ETextEnd End;

    void Restart() override;
    qint64 Done() const override { return FAt; }
    qint64 Total() const override { return FText.size(); }

protected:
    bool NextLine(QStringView& Line); // skips empty ones

    QString FText;
    qsizetype FAt = 0;

private:
    TTextRows(const QString& FileName, const QString& Text);
};

// <ROW><ID>7</ID><NAME>...</NAME></ROW>, whatever stands
// between the rows. Nothing is escaped, letter case counts.
class TTaggedRows : public TTextRows {
public:
    explicit TTaggedRows(const QString& FileName, const QString& RowTag = "ROW");

    bool Next() override;
    QString Text(const char* From) const override;

protected:
    QStringView FRow;

private:
    const QString FOpening, FClosing;
};

// Tagged rows with a line for each, in a frame of three lines.
class TTaggedLines : public TTaggedRows {
public:
    using TTaggedRows::TTaggedRows;

    bool Next() override;
};

// A line for each row: values with a separator between them, which count from "1" and may stand in double
// quotes. A separator at the end adds no value, nor does an empty last value.
class TSeparatedLines : public TTextRows {
public:
    TSeparatedLines(const QString& FileName, QChar Separator, int HeadLines = 0);

    bool Next() override;
    QString Text(const char* From) const override;
    int Entries() const override { return static_cast<int>(FValues.size()); }

protected:
    virtual bool Split(QStringView Line); // false for a line that is no row

    QChar FSeparator;
    int FHeadLines;
    int FFirst = 1;
    QStringList FValues;
};

// Lines with tabs, under a line of titles. Their values count
// from "0", and Entries answers one more than there are.
class TTabbedLines : public TSeparatedLines {
public:
    explicit TTabbedLines(const QString& FileName);

    int Entries() const override { return TSeparatedLines::Entries() + 1; }

protected:
    bool Split(QStringView Line) override;
};

// The elements in the root of an XML document, with their values in attributes.
class TXMLRows : public TRowReader {
public:
    explicit TXMLRows(const QString& FileName);

    void Restart() override;
    bool Next() override;
    QString Text(const char* From) const override;
    qint64 Done() const override { return FNo; }
    qint64 Total() const override { return static_cast<qint64>(FRows.size()); }

private:
    TXMLDocument FDocument;
    std::vector<const TXMLNode*> FRows;
};
