#pragma once

#include "Platform/data/FieldDef.h"

#include <QColor>
#include <QIcon>
#include <QVariant>

#include <functional>
#include <initializer_list>
#include <optional>
#include <vector>

struct TGridColumn;

// A word of a column's description, such as Sum() or Editable().
using TColumnWord = std::function<void(TGridColumn& Column)>;

// What stands under a column. Sums and counts appear when all rows are known.
struct TColumnFooter {
    enum class EKind { None, Text, Sum, Count, Handler };

    EKind Kind = EKind::None;
    QString Text; // or the mask of the number
    std::function<QVariant()> Handler;
};

// Words that are typed to narrow a list.
enum class EWords { None, Numbers, Names };

using TPickList = std::vector<std::pair<QVariant, QString>>;
using TPictures = std::vector<std::pair<QVariant, QIcon>>;

// A column of a grid: the field, the title ("Цени|Продажна" stands under a
// common title "Цени" with its neighbours), the width in characters, the mask
// of numbers and dates, and words for whatever else is special about it.
struct TGridColumn {
    template <typename... TWords>
    TGridColumn(const QString& Field, const QString& Title, int Width = 0, const TWords&... Words)
        : Field(Field), Title(Title), Width(Width)
    {
        (Add(Words), ...);
    }

    QString Field;
    QString Title;
    int Width = 0; // 0: as wide as the field asks for
    QString Mask;
    std::optional<Qt::Alignment> Alignment;
    QColor Background;
    TColumnFooter Footer;
    TPickList PickList;
    TPictures Pictures;
    QString SortedBy; // where the order comes from something else than the field
    bool IsCheckBox = false;
    bool IsEditable = false;
    std::optional<bool> IsSearched; // by typing; without a value, where typing doesn't edit
    bool IsSorted = true;
    bool IsFiltered = true;
    EWords FoundFirst = EWords::None;
    bool IsHidden = false;
    bool IsOptional = true;

    void Add(const QString& NewMask) { Mask = NewMask; }
    void Add(const TColumnWord& Word) { Word(*this); }

    // How the column shows a value of such a field: in cells, copies, exports and on paper.
    QString TextOf(const QVariant& Value, TFieldType Type) const;
    QIcon PictureOf(const QVariant& Value) const;
};

class TGridColumns : public std::vector<TGridColumn> {
public:
    TGridColumns() = default;
    TGridColumns(std::initializer_list<TGridColumn> Columns) : std::vector<TGridColumn>(Columns) {}
};

TColumnWord Titled(const QString& Title);
TColumnWord Aligned(Qt::Alignment Alignment);
TColumnWord Coloured(const QColor& Background);
TColumnWord Hidden(bool Is = true);
TColumnWord Optional(bool Is = true); // the user may hide and show it; every column, unless this says no
TColumnWord Editable(bool Is = true);
TColumnWord Searched(bool Is = true);
TColumnWord Sorted(bool Is = true);   // by a click on the title; every column is, unless this says no
TColumnWord Filtered(bool Is = true); // in the filter row; every column is, unless this says no
TColumnWord
FoundFirst(EWords Words); // rows that begin with such a word come first; the column needs an index
TColumnWord SortedBy(const QString& Expression);

TColumnWord CheckBox(); // over 'T'/'F' and over booleans
TColumnWord PickList(const TPickList& KeysAndNames);
TColumnWord Pictures(const TPictures& ValuesAndPictures);

TColumnWord Sum(const QString& Mask = {});    // without a Mask, the column's own counts
TColumnWord Count(const QString& Mask = "0"); // "0 стоки|1 стока" has a text for a single row
TColumnWord FooterText(const QString& Text);
TColumnWord FooterBy(const std::function<QVariant()>& Handler,
                     const QString& Mask = {}); // for a text, or a number with its mask
