#pragma once

// What moves goods without a sale, as the rest of the program opens it.
