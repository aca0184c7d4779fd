#pragma once

#include <QByteArray>
#include <QStringList>

#include <optional>
#include <vector>

// The text of an INI file as sections of named values. Letter case doesn't matter in names. What people wrote
// around the values, comments and blank lines, stays where it is.
class TIniText {
public:
    TIniText() = default;
    explicit TIniText(const QByteArray& Bytes); // Windows-1251 or UTF-8

    QStringList Sections() const;
    QStringList Names(const QString& Section) const;
    std::optional<QString> Find(const QString& Section, const QString& Name) const;

    void Set(const QString& Section, const QString& Name, const QString& Value);
    void Delete(const QString& Section, const QString& Name);

    // Windows-1251 as long as that holds every character, else UTF-8. A file that came in UTF-8 stays so.
    QByteArray ToBytes() const;

private:
    struct TLine {
        QString Name; // empty: a comment or a blank line
        QString Text; // the whole line
    };
    struct TSection {
        QString Name; // the lines before the first section have none
        std::vector<TLine> Lines;
    };

    TSection* FindSection(const QString& Name);
    TLine* FindLine(const QString& Section, const QString& Name);

    std::vector<TSection> FSections = {{}};
    bool FIsUtf8 = false;
};
