using Engine;
using KalnMeta;

namespace KalnClient;

/// <summary>What whoever plays by itself asks the game, and does to it.</summary>
public static class AutoBotUtils
{
    private const int FramesToSettle = 30;

    /// <summary>One whole tap, as by a finger.</summary>
    public static void ClickAt(float x, float y)
    {
        Devices.Simulate(new Finger(0, new(x, y), TouchPhase.Began));
        Devices.Simulate(new Finger(0, new(x, y), TouchPhase.Ended));
    }

    /// <summary>Never makes it.</summary>
    public static bool IsScreenOpened<T>(IMenu<T> menu) where T : Screen
    {
        var isOpened = false;
        menu.Try(screen => isOpened = menu.GetScreenStatus() == ScreenStatus.Enabled && screen.SceneObject.ActiveSelf && screen.Get<Canvas>() is { Enabled: true });
        return isOpened;
    }

    /// <summary>Until it has come and stands still.</summary>
    public static AutoBotWait WaitForScreenOpened<T>(IMenu<T> menu) where T : Screen
    {
        int? since = null;
        return new($"the page {typeof(T).Name}", () => IsScreenOpened(menu) ? Clock.Frame >= (since ??= Clock.Frame) + FramesToSettle : (since = null) != null);
    }

    public static bool HasActiveEventWithType<T>() where T : LiveEventProgressionDataModule =>
        Globals.Get().userProgression.LiveEventsProgression.GetAllCurrentlyActiveLiveEvents().Exists(it => it.HasComponent<T>());
}
