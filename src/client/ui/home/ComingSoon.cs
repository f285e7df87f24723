using Engine;

namespace KalnClient;

/// <summary>Tells players after a tap that a feature does not exist yet, as a button without any reaction would seem broken.</summary>
internal static class ComingSoon
{
    [ThreadStatic] private static (long Frame, Button? Button, MenuSystems? Menus) _tapped;

    public static void Listen(MenuSystems menus) => Button.AnyClicked.Add(button => _tapped = (Clock.Frame, button, menus));

    /// <summary>Forgets the last tap, which has opened a page. Further missing features are then not mentioned.</summary>
    public static void Forget() => _tapped = default;

    /// <summary>Shows the message, but only in the frame of a tap.</summary>
    public static void Tell()
    {
        if (_tapped.Frame == Clock.Frame) _tapped.Menus?.FlyoutManager?.ShowGenericMessage(KalnLocalization.Flyouts.ComingSoon, _tapped.Button!.SceneObject);
        _tapped = default;
    }
}
