#pragma once

#include <QString>

#include <variant>
#include <vector>

class QLabel;
class QLayout;
class QPushButton;
class QToolBar;
class QWidget;
class TAction;

// How a window is laid out, top to bottom as the user sees it:
//
//     Lay({
//         {"Наименование:", edName},
//         {"Отстъпка:", edDiscount, "%"},
//         {"От:", edFrom, "до:", edTo},
//         {cbIsActive},
//         {Group("Цени", {{"Доставна:", edBuy}, {"Продажна:", edSale}})},
//         {acConfirm, acCancel},
//     });
//
// A row's first text is its label; labels and fields of all rows stand under each other, also those of the
// panels and groups on the left, and lists to choose from are equally wide. A row of actions becomes their
// buttons, on the right where it is the last; the focus passes by the button for F1 beside a field. What can
// grow, such as a grid or a memo, takes the room left.
class TLayoutCell {
public:
    TLayoutCell(const char* Text) : FContent(QString::fromUtf8(Text)) {}
    TLayoutCell(const QString& Text) : FContent(Text) {}
    TLayoutCell(QWidget* Widget) : FContent(Widget) {}
    TLayoutCell(TAction* Action) : FContent(Action) {}

    const QString* Text() const { return std::get_if<QString>(&FContent); }
    QWidget* Widget() const { return FContent.index() == 1 ? std::get<1>(FContent) : nullptr; }
    TAction* Action() const { return FContent.index() == 2 ? std::get<2>(FContent) : nullptr; }

private:
    std::variant<QString, QWidget*, TAction*> FContent;
};

using TLayoutRow = std::vector<TLayoutCell>;
using TLayoutRows = std::vector<TLayoutRow>;

QLayout* MakeLayout(const TLayoutRows& Rows);

// Parts of a window that hold rows of their own.
QWidget* Group(const QString& Title, const TLayoutRows& Rows);
QWidget* Panel(const TLayoutRows& Rows);
QWidget* Beside(const std::vector<TLayoutRows>& Columns);
QWidget* Toolbar(const std::vector<TAction*>& Actions); // nullptr: a separator
void ExtendToolbar(QToolBar& Toolbar, const std::vector<TAction*>& Actions);

struct TPage {
    QString Title;
    TLayoutRows Rows;
};
QWidget* Pages(const std::vector<TPage>& Pages);

// A push button that follows its action.
QWidget* ActionButton(TAction* Action);
QWidget* SideButton(TAction* Action);         // for the mouse: the focus passes it by, and stays where it is
TAction* ActionOf(const QWidget& Button);     // of toolbar buttons, too; nullptr for other ones
QPushButton* ButtonOf(const TAction& Action); // that its window has laid out; nullptr where there is none

// Some users click twice on everything. For an action after which the window proposes the next one, such as
// the rest of a sum: the second of two quick clicks on its button does nothing.
void IgnoreSecondClick(const TAction& Action);

QLabel* LabelOf(const QWidget& Control); // the text before it in its row; nullptr where there is none
