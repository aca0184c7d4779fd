#pragma once

#include "Library/Controls/DVEdit.h"
#include "Library/Controls/TypedField.h"
#include "Platform/forms/FormPart.h"

#include <QLabel>
#include <QMenu>

class TBlankEditorForm;
class TSaleLine;

// How far a line has come. A later step implies the earlier ones.
enum class ELineStage { Closed, Open, HasArticle, HasQuantity };

// One of the three medicines of a blank: its name with the buttons, the code, the quantity and the discount.
// A kind of sale derives its own, with the other fields, the search for the article and the distribution.
// Whatever changes the line ends in the editor's Refresh; bound controls show the line's properties.
class TBlankLine : public TFormPart {
    Q_OBJECT
    CONTROL(QLabel, lblArticleName);
    CONTROL(QLabel, lblExpired);
    ACTION(acDrugReference, "F7", "F7");
    ACTION(acPrescribedQnt, "Партиди", "F11");
    ACTION(acDeleteItem, "Изтрий", "F8");
    ACTION(acLineMenu, "Още", "F9");
    ACTION(acStornItem, "Сторниране на лекарството", "");

public:
    CONTROL(TTypedField, edArticle);
    CONTROL(TTypedField, edQuantity, 20);
    CONTROL(TDVObjectEdit, edTO, "Discount", "0.##");
    ACTION(acSelectArticle, "F1", "F1");
    ACTION(acDiscount, "Отстъпка за лекарството", "F4");

    // The document's line of this index, filled or not. After a line was deleted, this may be another object.
    virtual TSaleLine& Line() const = 0;

    void Refresh(bool IsReached); // IsReached: the line above is complete
    bool IsComplete() const;
    virtual void Focus() { edArticle->Enter(); }
    void TakeScan(const QString& Code); // takes the code of a medicine that was scanned elsewhere

    void AddWidget(QWidget* Widget); // adds a widget of an add-on
    void AddMenuAction(TAction* Action);

protected:
    TBlankLine(TBlankEditorForm& Editor, int Index);

    // Puts the kind's rows under the name, with the three fields among them.
    void LayLine(const TLayoutRows& Rows);

    // True when the line has the article now. When false, or when they raise, the user learns why.
    virtual bool TakeArticle(const QString& Typed) = 0;
    virtual bool SelectArticle() = 0;
    virtual void TakeQuantity(const QString& Typed) = 0; // takes the quantity from the lots
    virtual void DropQuantity() = 0;                     // gives back what TakeQuantity took
    virtual void Distribute() = 0;
    virtual void Remove() = 0; // the lines behind this one move up
    virtual void GoToDiscount();
    // Shows the texts of edArticle and edQuantity, and opens the kind's own fields. MayChange: goods and
    // money may be changed.
    virtual void ShowLine(ELineStage Stage, bool MayChange) = 0;

    // Call it when the kind has found the article in a way of its own.
    void ArticleTaken(const QString& PackCode = {});
    bool AcceptQuantity(); // the same for the quantity, which the line loses when an add-on refuses it

    TBlankEditorForm& FEditor;
    const int FIndex;

private:
    void ArticleTyped(const QString& Text);
    void acSelectArticleExecute();
    void acDiscountExecute();
    void acDrugReferenceExecute();
    void acPrescribedQntExecute();
    void acDeleteItemExecute();
    void acLineMenuExecute();
    void acStornItemExecute();

    QHBoxLayout* FWidgets = nullptr;
    QMenu mnuLine;
};

// The three lines of a blank under each other. Each opens when the one above has an article and a quantity.
class TBlankLines : public TFormPart {
    Q_OBJECT

public:
    static constexpr int Count = 3;

    explicit TBlankLines(const std::function<TBlankLine*(int Index)>& MakeLine);

    TBlankLine& operator[](int Index) const { return *FLines[Index]; }
    auto begin() const { return FLines.begin(); }
    auto end() const { return FLines.end(); }

    TBlankLine* Focused() const; // null while the focus is elsewhere
    void Refresh();

private:
    QList<TBlankLine*> FLines;
};

// Reads a number of atomic units. Raises for anything else, such as a barcode that was meant for the code.
int ReadBlankQuantity(const QString& Typed);

// Makes a field so wide that it holds this many digits, for rows that have many fields.
QWidget* Narrow(QWidget* Field, int Digits);
QWidget* SmallButton(TAction* Action, bool IsFlat = false); // a button for the mouse: the focus passes it by

// Lets the user type an amount of money if he has the right.
// Otherwise he only sees it, and the focus passes it by.
void AllowTyping(QLineEdit& Field, bool Allowed);
