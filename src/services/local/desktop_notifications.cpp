/*
 * Sends notifications to the session's notification service over a private D-Bus connection and
 * follows what becomes of them. Show sends a call and keeps its serial number; Step later pops the
 * incoming messages and hands them to Take, which finds the note by that serial and stores the id
 * that the service gave it. Later signals about clicks and closing are matched by this id. When
 * the connection is lost, the notes are forgotten, and the next Show tries to connect again.
 */
#include "services/local/desktop_notifications.h"

#include <dbus/dbus.h>

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <memory>

#include "engine/base/log.h"
#include "services/notifications.h"

namespace services {
namespace {

constexpr const char* kService = "org.freedesktop.Notifications";
constexpr const char* kPath = "/org/freedesktop/Notifications";
constexpr const char* kClick = "default";  // the action of a click on the note itself

using Message = std::unique_ptr<DBusMessage, decltype(&dbus_message_unref)>;

// The interface has the same name as the service, so kService is passed twice. The result owns one
// reference to the message and gives it up at the end of the caller's scope.
Message Call(const char* method) {
    return {dbus_message_new_method_call(kService, kPath, kService, method), &dbus_message_unref};
}

// Returns an empty text if there is no session bus. The library would start one itself, which isn't wanted.
std::string BusAddress() {
    // An address in the environment takes precedence over the usual socket.
    if (const char* address = std::getenv("DBUS_SESSION_BUS_ADDRESS")) return address;
    const char* folder = std::getenv("XDG_RUNTIME_DIR");
    const std::string socket = folder ? std::string(folder) + "/bus" : "";
    std::error_code error;
    // With an error code, exists() doesn't throw, and a folder that can't be read counts as having
    // no bus. A folder /run/user/1000 gives "unix:path=/run/user/1000/bus".
    return !socket.empty() && std::filesystem::exists(socket, error) ? "unix:path=" + socket : "";
}

// Adds the arguments of the service's method Notify.
void Write(DBusMessage* message, const Notification& notification) {
    const char *game = "Duskmere", *icon = notification.icon.c_str(), *summary = notification.title.c_str(),
               *body = notification.text.c_str();
    // 0 asks for a new note instead of replacing one that is shown.
    const dbus_uint32_t replaces = 0;
    // -1 leaves it to the service how long the note stays.
    const dbus_int32_t usual_time = -1;
    const char *click = kClick, *label = "Duskmere";

    DBusMessageIter all, list;
    dbus_message_iter_init_append(message, &all);
    // The order and types of the arguments are fixed by the service: s, u, s, s, s, as, a{sv}, i.
    // libdbus takes the address of each value, so even the constants need variables.
    dbus_message_iter_append_basic(&all, DBUS_TYPE_STRING, &game);
    dbus_message_iter_append_basic(&all, DBUS_TYPE_UINT32, &replaces);
    dbus_message_iter_append_basic(&all, DBUS_TYPE_STRING, &icon);
    dbus_message_iter_append_basic(&all, DBUS_TYPE_STRING, &summary);
    dbus_message_iter_append_basic(&all, DBUS_TYPE_STRING, &body);
    dbus_message_iter_open_container(&all, DBUS_TYPE_ARRAY, "s", &list);
    // Actions are listed in pairs, the key first and then its label.
    dbus_message_iter_append_basic(&list, DBUS_TYPE_STRING, &click);
    dbus_message_iter_append_basic(&list, DBUS_TYPE_STRING, &label);
    dbus_message_iter_close_container(&all, &list);
    // Even an empty array must be opened and closed, as this puts its element type into the
    // signature.
    dbus_message_iter_open_container(&all, DBUS_TYPE_ARRAY, "{sv}", &list);  // no hints
    dbus_message_iter_close_container(&all, &list);
    dbus_message_iter_append_basic(&all, DBUS_TYPE_INT32, &usual_time);
}

}  // namespace

bool DesktopNotifications::Connect() {
    if (bus_ && dbus_connection_get_is_connected(bus_)) return true;
    // Serial numbers and ids belong to the old connection, so its notes must go too: a new
    // connection counts its calls afresh, and an old number could match a wrong reply.
    Disconnect();
    const std::string address = BusAddress();
    if (address.empty()) return false;
    // Private, because Disconnect closes the connection, which isn't allowed for one that libdbus
    // shares.
    bus_ = dbus_connection_open_private(address.c_str(), nullptr);
    if (!bus_) return false;
    // libdbus can end the whole process when the bus goes away. Here that may cost only the notes.
    dbus_connection_set_exit_on_disconnect(bus_, false);
    // The bus accepts other messages only from a registered connection. This call does wait for
    // the bus.
    if (!dbus_bus_register(bus_, nullptr)) {
        Disconnect();
        return false;
    }
    // Without this rule the bus wouldn't deliver the broadcast signals. As no error is asked for,
    // the call doesn't wait for a reply.
    dbus_bus_add_match(bus_, "type='signal',interface='org.freedesktop.Notifications'", nullptr);
    return true;
}

void DesktopNotifications::Disconnect() {
    notes_.clear();
    if (!bus_) return;
    // A private connection must be closed before its last reference is released.
    dbus_connection_close(bus_);
    dbus_connection_unref(bus_);
    bus_ = nullptr;
}

void DesktopNotifications::Show(const Notification& notification) {
    if (!Connect()) return engine::LogInfo("This desktop can't show notifications: " + notification.text);
    const Message call = Call("Notify");
    Write(call.get(), notification);
    Note note = {.id = notification.id};
    // Sending fills in the serial number by which Take recognizes the reply. If the message can't
    // be queued, there is nothing to follow.
    if (dbus_connection_send(bus_, call.get(), &note.request)) notes_.push_back(note);
    dbus_connection_flush(bus_);
}

void DesktopNotifications::Withdraw(int id) {
    const auto note = std::ranges::find(notes_, id, &Note::id);
    if (note == notes_.end()) return;
    // The note stays in the list until the service reports it closed. If its id isn't known yet,
    // Take closes it when the reply arrives.
    note->withdrawn = true;
    if (note->shown_as != 0) Close(note->shown_as);
}

void DesktopNotifications::Close(unsigned shown_as) {
    const Message call = Call("CloseNotification");
    // No reply is needed, because the signal NotificationClosed removes the note.
    dbus_message_set_no_reply(call.get(), true);
    dbus_message_append_args(call.get(), DBUS_TYPE_UINT32, &shown_as, DBUS_TYPE_INVALID);
    dbus_connection_send(bus_, call.get(), nullptr);
    dbus_connection_flush(bus_);
}

void DesktopNotifications::Step() {
    if (!bus_) return;
    // The timeout of 0 only moves the bytes that are ready. The result is false once the
    // connection is lost.
    if (!dbus_connection_read_write(bus_, 0)) return Disconnect();
    // Checked again each time, because Take may call Clicked, and a handler that calls Show can
    // replace the connection or end up without one.
    while (bus_) {
        const Message message = {dbus_connection_pop_message(bus_), &dbus_message_unref};
        if (!message) break;
        Take(*message);
    }
}

void DesktopNotifications::Take(DBusMessage& message) {
    const int type = dbus_message_get_type(&message);
    if (type == DBUS_MESSAGE_TYPE_METHOD_RETURN || type == DBUS_MESSAGE_TYPE_ERROR) {
        const auto note = std::ranges::find(notes_, dbus_message_get_reply_serial(&message), &Note::request);
        if (note == notes_.end()) return;
        // Writes the id straight into the note. The arguments of an error normally don't fit, so a
        // refused note is erased below.
        const bool is_shown =
            dbus_message_get_args(&message, nullptr, DBUS_TYPE_UINT32, &note->shown_as, DBUS_TYPE_INVALID);
        if (!is_shown || type == DBUS_MESSAGE_TYPE_ERROR)
            notes_.erase(note);
        else if (note->withdrawn)
            Close(note->shown_as);
        return;
    }
    // 0 must not be looked up, since it would match a note that still waits for its reply.
    dbus_uint32_t shown_as = 0;
    if (type != DBUS_MESSAGE_TYPE_SIGNAL ||
        !dbus_message_get_args(&message, nullptr, DBUS_TYPE_UINT32, &shown_as, DBUS_TYPE_INVALID) || shown_as == 0)
        return;
    const auto note = std::ranges::find(notes_, shown_as, &Note::shown_as);
    if (note == notes_.end()) return;  // a note of another program
    const int id = note->id;
    if (dbus_message_is_signal(&message, kService, "NotificationClosed"))
        notes_.erase(note);
    else if (dbus_message_is_signal(&message, kService, "ActionInvoked") && !note->withdrawn && Clicked)
        Clicked(id);
}

}  // namespace services
