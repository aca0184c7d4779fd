#pragma once

#include "Library/DVObjectDataSet/ObjectView.h"
#include "Src/nomenclatures/lookups/StrayScans.h"
#include "Src/orders/lines/Catalogue.h"
#include "Src/orders/lines/Wanted.h"
#include "Src/orders/window/OrderAddOn.h"
#include "Src/orders/window/OrderColours.h"
#include "Src/shared-ui/lists/GridForm.h"
#include "Src/shared-ui/messages/PopupMessage.h"

class QBoxLayout;

// What happens to an article that is in the order already.
enum class ERepeated {
    Ask,    // asks what to do, unless the settings hold an answer
    Refuse, // keeps the line as it is, and tells
    Add,    // adds the quantities, and tells
    Stored, // follows the answer in the settings, and tells
    Clear,  // removes all old lines once the new ones are read
};

// The base of all windows in which an order is made: its lines, and whatever can be done with them without
// knowing who gets the order.
class TOrderWindow : public TGridForm {
    Q_OBJECT

public:
    CONTROL(TGrid, dgrOrder);
    ACTION(acAdd, "&Добави", "F5");
    ACTION(acDelete, "&Изтрий", "F8");
    ACTION(acDrugReference, "&Лек. справочник", "F7");
    ACTION(acArticleHistoryReport, "Картон стока", "F2");
    ACTION(acArticleHistoryReportSimple, "Картон на стока - опростен", "");
    ACTION(acTransferToOrder, "Към списък за &заявка", "Insert");
    ACTION(acLoadFromTransferOrderArticlesList, "Зар&еди списък", "");
    ACTION(acAddPeriodInfoColumn, "Пе&риод", "");
    ACTION(acRemovePeriodInfoColumn, "Махни период", "");

    // Adds goods: reads and tests all of them before it shows any. Answers a sentence
    // for each that was refused or is worth telling. A caller that hands lines over
    // gets those that weren't taken in NotTaken. The others are kept in the file
    // before this returns, so he may forget them; when that fails, none is taken.
    QStringList Add(const std::vector<TWanted>& Wanted, ERepeated Repeated,
                    std::vector<TWanted>* NotTaken = nullptr);

    TOrderLines& Lines() const { return *FLines; }
    const TOrderParams& Params() const { return FParams; }
    void TellRefused(const QString& Caption, const QStringList& Refused);
    TOrderLine* CurrentLine() const;
    TOrderLine* LineAt(int Row) const; // of the grid
    void GoTo(const TOrderLine& Line); // with the focus on its quantity
    void LinesChanged();               // by somebody else than the user: shows them, and stays where he is
    // Their goods have gone elsewhere; of the stored lines in Reduced only a part has.
    void RemoveLines(const std::function<bool(const TOrderLine& Line)>& If, QList<int> Reduced = {});
    void AddColour(const TOrderColour& Colour) { FColours.push_back(Colour); }

    const std::vector<std::unique_ptr<TOrderAddOn>>& AddOns() const { return FAddOns; }

    // For add-ons: actions, columns for what they keep of the lines, and tools below those of the window.
    using TGridForm::MakeAction;
    struct TAddedColumn {
        std::optional<TObjectColumn<TOrderLine>> Field; // not set when the lines have the column already
        TGridColumn Column;
    };
    void AddColumns(const std::vector<TAddedColumn>& Columns,
                    const QString& Behind = {}); // without Behind, the columns are the last ones
    // Kept: controls whose values are remembered for the next time.
    void AddTools(QWidget* Tools, const QList<QWidget*>& Kept = {});

protected:
    TOrderWindow(const QString& Caption, const TGridColumns& Columns, QWidget* Owner);

    std::vector<TOrderLine> Read(const std::vector<TWanted>& Wanted) const; // a line each, untested
    void Show(TOrderLines& Lines); // call it when the lines are loaded, and whenever another order is shown

    virtual std::vector<TWanted> Choose() = 0;             // lets the user choose what to add
    virtual QString Refusal(const TOrderLine& Line) const; // why the line can't be ordered; empty when it can
    virtual void OpenCell(const QString& Field) {}         // by Enter or a double click in other columns
    virtual QString InfoOf(const QString& Field, const TOrderLine& Line) const; // shown after a click
    virtual void LineDeleted() {}
    virtual void ArticleEdited(TOrderLine& Line) {} // in its card
    virtual void LinesGone(const QList<int>& StoredIDs) { Keep(); } // they must not come back from a file
    virtual void Keep() {}                          // the lines outlive a crash from here on; raises
    virtual void TakeBack(const std::vector<TOrderLine*>& Added);

    bool MaySave();                       // asks the add-ons
    bool OfferCell(const QString& Field); // asks the add-ons; true when one has opened the cell
    void PrintRows() override;
    bool OpenScanned(const QString& Code) override; // adds the article, or goes to its line
    bool KeyPreview(QKeyEvent& Key) override;
    bool ClosePopup(); // false when no popup was open

    TOrderParams FParams;
    std::unique_ptr<TCatalogue> FCatalogue; // the supplier's, when there is only one
    std::vector<TOrderColour> FColours;
    std::vector<std::unique_ptr<TOrderAddOn>> FAddOns;

private:
    struct TPeriodColumn {
        int Place; // an index of TOrderLine::PeriodSold
        TOrderPeriod Period;
        QHash<int, double> Units = {}; // sold units of the articles that were asked for so far
    };

    struct TAdding;
    TOrderLine* TakeInto(TAdding& Adding, TOrderLine&& Line, const TWanted& Asked);
    int AnswerToRepeated(ERepeated Repeated, const TOrderLine& There) const;
    int AskAboutRepeated(const TOrderLine& Line) const;
    void CheckQuantity();
    void FillPeriods();
    void ShowAdditionalInfo(const QString& Field);
    void acAddExecute();
    void acDeleteExecute();
    void acDrugReferenceExecute();
    void acArticleHistoryReportExecute() { PrintCard("Картон на стока - пълен"); }
    void acArticleHistoryReportSimpleExecute() { PrintCard("Картон на стока - опростен"); }
    void PrintCard(const QString& Report);
    void acTransferToOrderExecute();
    void acLoadFromTransferOrderArticlesListExecute();
    void acAddPeriodInfoColumnExecute();
    void acRemovePeriodInfoColumnExecute();

    TOrderLines* FLines = nullptr;
    TObjectView FView;
    TStrayScans FStray;
    std::vector<TPeriodColumn> FPeriods;
    QPointer<TPopupFrm> FPopup;
    QBoxLayout* FTools = nullptr;
};
