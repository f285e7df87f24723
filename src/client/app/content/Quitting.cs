using Engine;
using KalnCore;

namespace KalnClient;

public static class QuitUtil
{
    /// <summary>Told before the program ends, with whether whoever listens has to tidy up himself.</summary>
    public static event Action<bool>? onQuit;

    /// <summary>Ends the game. The world still tells everybody, as when its window is closed.</summary>
    public static void QuitApplication()
    {
        QMLogger.LogDebug("Trigger Application Quit");
        if (Globals.IsCreated()) Globals.ApplicationQuit = true;
        onQuit?.Invoke(false);
        World.Current.Quit();
    }
}

/// <summary>Stands its children in a row, the same step apart; those that are switched off take no place.</summary>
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
