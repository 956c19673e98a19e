/*
 * Expands the shared attribute table code for 32-bit integer keys.
 */
#include "attributes/AttributeTableBody.h"

MAKE_TABLES_WITH_KEYS(std::int32_t);
