/*
 * Expands the shared attribute table code for UTF-16 string keys.
 */
#include "attributes/AttributeTableBody.h"

MAKE_TABLES_WITH_KEYS(std::u16string);
