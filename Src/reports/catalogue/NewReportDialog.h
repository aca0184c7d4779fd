#pragma once

#include "Library/dialogs/DVDialog.h"

class QComboBox;

// Asks what a new report, or the copy of one, is called and where it stands.
class TNewReportDialog : public TDVDialog {
public:
    PARAMETER(int, cbxDataClass, "Източник на данните:", -1, TKeyItems());
    PARAMETER(QString, edMenuName, "Наименование в менюто:");
    PARAMETER(QString, edReportName, "Наименование в БД:");
    PARAMETER(int, cbxParentMenu, "Група:", TopLevel, TKeyItems());

    // FixedClass is a data class that the user can't change, and Parent the group that he is offered.
    explicit TNewReportDialog(const QString& FixedClass = {}, const QString& Parent = {});

    QString DataClass() const { return cbxDataClass.Items.at(cbxDataClass).Text; }
    QVariant ParentMenu() const; // null for the top of the menu

protected:
    void InitForm() override;

private:
    static constexpr int TopLevel = -2;

    void CheckForm() override;
    QComboBox& DataClasses() const;
};
