#pragma once

#include <QList>
#include <QString>

#include <functional>

class QWidget;
class TAction;
class TForm;
class TSaleDocument;
class TSaleLine;
struct TGridColumn;

enum class ESaleKind { Retail, Wholesale, Veteran, Drug, Prescription, TextMode };

// What a sale is opened with: an e-prescription, the order
// of a partner. An add-on knows its own source by the class.
class TSaleSource {
public:
    virtual ~TSaleSource() = default;

    virtual bool MayBeResumed() const { return true; }    // after a crash, without this source
    virtual bool MayBeWholesale() const { return false; } // the pharmacy may work as a wholesaler
    virtual int BuyerID() const { return -1; } // the buyer of that wholesale; -1 lets the user choose him
};

// Goods that come from another document in place of the keyboard.
struct TImportedLine {
    int ArticleID;
    int Quantity; // in atomic units
    int LotID = -1;
    QString MKB = {}; // diagnosis and days of therapy, for the fund's blank
    int Days = 0;
    QString WhyMissing = {}; // why a line has no article; told with what else goes wrong
};

// Where an action of an add-on shows; its shortcut works in the whole window.
enum class EOfferPlace { KeyOnly, Buttons, LinesMenu };

// What the closing of a sale needs of its window.
class TSaleWindow {
public:
    virtual ~TSaleWindow() = default;

    virtual TSaleDocument& Document() = 0;
    virtual void FocusField(const QString& Property) = 0; // a property of the document or of its customer
    virtual void Refresh() = 0;                           // shows the document as it is now
};

// What add-ons need of a sale's window, be it a grid with an entry row or a blank. A terminal has neither
// pages nor room beside its lines, and only add-ons that need none of that serve it.
class TSaleHost : public TSaleWindow {
public:
    virtual ESaleKind Kind() const = 0;
    virtual TForm& Window() = 0;
    virtual TSaleSource* Source() const = 0; // null for a sale that is typed from nothing
    virtual bool IsEditable() const = 0;     // lines and money may still change

    // The line that is being entered; null while there is none. A line that was taken back from the document
    // is a copy here: what must outlive Esc is written to the document's line of the same article as well.
    virtual TSaleLine* WorkingLine() = 0;
    virtual TSaleLine* CurrentLine() = 0; // the working line, or else the one that the user stands on

    virtual void Offer(EOfferPlace Place, TAction* Action) = 0;
    // Puts something small beside each line that can be entered: once in a grid window, thrice on a blank.
    // Line answers the sale's line that stands there at the moment, or null.
    using TLineWidgetMaker = std::function<QWidget*(std::function<TSaleLine*()> Line)>;
    virtual void AddLineWidget(const TLineWidgetMaker& Make) {}
    // Adds a column to the grid of lines, where there is one.
    virtual void AddLineColumn(const TGridColumn& Column, const std::function<void()>& DoubleClicked) {}
    virtual void AddPage(const QString& Title, QWidget* Page) {}
    virtual void ShowPage(QWidget* Page, bool Visible) {} // a page that was added

    // These three work as if the user had chosen or typed the data.
    virtual void SetCustomer(int ID) {}
    virtual void SetDoctor(int ID) {}
    virtual void ImportLines(const QList<TImportedLine>& Lines) {}
};
