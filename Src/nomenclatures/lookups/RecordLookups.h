#pragma once

#include <QString>

#include <optional>

// Choosing a record of the master data from its list. Where ID comes in
// and out, the list opens on that record and true means that a record was
// chosen, even if it is the same one. Articles have lookups of their own.

bool SelectSupplier(int& ID);
bool SelectShelf(int& ID);
bool SelectNHISArticleCode(QString& Code); // a code of the national health information system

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
// Chooses a user of the program who has a pharmacist's number.
std::optional<TPickedPharmacist> SelectPharmacist();

void ShowArticlePreferredSuppliers();
