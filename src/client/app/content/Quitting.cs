using Engine;
using KalnCore;

namespace KalnClient;

public static class QuitUtil
{
    /// <summary>Raised before the program ends. The value tells whether the listeners have to clean up themselves.</summary>
    public static event Action<bool>? onQuit;

    /// <summary>Ends the game. All listeners are told, as if the window was closed.</summary>
    public static void QuitApplication()
    {
        QMLogger.LogDebug("Trigger Application Quit");
        if (Globals.IsCreated()) Globals.ApplicationQuit = true;
        onQuit?.Invoke(false);
        World.Current.Quit();
    }
}

/// <summary>Arranges its children in a row at equal distances. Hidden ones take no space.</summary>
public sealed class TemplateOffsetContainer : Behaviour
{
    public System.Numerics.Vector3 Offset;

    public void Apply()
    {
        var place = System.Numerics.Vector3.Zero;
        foreach (var child in Transform)
        {
            if (!child.SceneObject.ActiveSelf) continue;
            child.LocalPosition = place;
            place += Offset;
        }
    }
}
