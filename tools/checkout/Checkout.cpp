/*
 * Puts paths behind two roots that the build defines as string literals.
 */
#include "Checkout.h"

std::string InCheckout(const std::string& path) {
    return LAMPLIT_ROOT "/" + path;
}

std::string InBuild(const std::string& path) {
    return LAMPLIT_BUILD "/" + path;
}
