/*
 * Registers the component that hides its own object on a click.
 */
#include "ui/navigation/event_431_helper.h"

COMPONENT(Event431Helper)
