using Engine;

namespace KalnClient;

/// <summary>Answers players who tap on something that the game does not have yet: a button that does nothing seems broken.</summary>
internal static class ComingSoon
{
    [ThreadStatic] private static (long Frame, Button? Button, MenuSystems? Menus) _tapped;

    public static void Listen(MenuSystems menus) => Button.AnyClicked.Add(button => _tapped = (Clock.Frame, button, menus));

    /// <summary>The tap has been answered. What else is missing on the way concerns nobody.</summary>
    public static void Forget() => _tapped = default;

    /// <summary>Silent unless a tap has asked for it.</summary>
    public static void Tell()
    {
        if (_tapped.Frame == Clock.Frame) _tapped.Menus?.FlyoutManager?.ShowGenericMessage(KalnLocalization.Flyouts.ComingSoon, _tapped.Button!.SceneObject);
        _tapped = default;
    }
}
