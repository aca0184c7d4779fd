#pragma once

class TSale;

// Tells the user, one after the other, of all for which the fund might refuse a veteran's prescription. False
// as soon as he wants to stay and put it right. Other sales pass.
bool CheckVeteranSale(const TSale& Sale);
