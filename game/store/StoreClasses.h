/*
 * Declares the call that registers the store's classes and State entries.
 */
#pragma once

void AddStoreClasses();
