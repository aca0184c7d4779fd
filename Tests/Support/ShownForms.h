#pragma once

#include "Platform/forms/Form.h"
#include "Src/core/windows/MainWindow.h"

#include <memory>
#include <vector>

// Takes the place of a main window, and keeps the child windows that it would show.
struct TShownForms : IMainWindow {
    TShownForms() { MainWindow = this; }
    ~TShownForms() override { MainWindow = nullptr; }

    void ShowMDIChild(TForm* Form) override { Forms.emplace_back(Form); }
    bool ShowMDIChildByName(const QString& Name) override { return FindMDIChildByName(Name) != nullptr; }
    TForm* FindMDIChildByName(const QString& Name) const override
    {
        for (const auto& Form : Forms)
            if (Form->objectName() == Name)
                return Form.get();
        return nullptr;
    }
    void BeginProgress(const QString&) override {}
    void SetProgress(int) override {}
    void EndProgress() override {}

    std::vector<std::unique_ptr<TForm>> Forms;
};
