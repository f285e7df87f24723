/*
 * Offers two buttons that ask for the permission and send test notifications through the manager
 * held by Globals.
 */
namespace KalnClient;

/// <summary>Tries out the system's notifications, if the device has any.</summary>
public sealed class DebugRemindersPanel : DebugPanel
{
    public override string Name => "Reminders";
    public override int Order => 42;
    public override bool IsThere => Reminders != null;

    /// <summary>
    /// Looked up at each use; null, which hides the panel, if either Globals or its manager is
    /// missing.
    /// </summary>
    private static LocalNotificationManager? Reminders => Globals.Get()?.reminders;

    public override IEnumerable<DebugElement> Elements =>
    [
        new DebugButton("Request Notifications Permission", () => Reminders?.TryRegisterForNotifications(ignoreChecks: true)),
        new DebugButton("Test Local Notifications", () => Reminders?.TestLocalNotifications()) { Note = "They come in 10 and 20 s. Close the game meanwhile." },
    ];
}
