#pragma once

#include <QString>

#include <optional>

// Choosing a record of the master data from its list. Where ID comes in and out, the list opens on that
// record and true means that another ID, or the same again, was chosen. Articles have lookups of their own.

bool SelectSupplier(int& ID);
bool SelectShelf(int& ID);
bool SelectNHISArticleCode(QString& Code); // of the national health information system

struct TPickedDoctor {
    int ID;
    QString Name;
    QString UIN;
};
std::optional<TPickedDoctor> SelectDoctor(int CurrentID = -1);

struct TPickedPharmacist {
    QString UIN;
    QString Name;
};
std::optional<TPickedPharmacist> SelectPharmacist(); // a user of the program who has a number

void ShowArticlePreferredSuppliers();
