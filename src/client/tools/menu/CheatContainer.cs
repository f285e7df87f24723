using Engine;

namespace KalnClient;

/// <summary>Shows its object only in cheat mode, and follows each change of it.</summary>
public sealed class CheatContainer : Behaviour
{
    private Settings? _settings;

    public static void Show(SceneObject place, Settings settings)
    {
        var it = place.GetOrAddComponent<CheatContainer>();
        if (it._settings == null) settings.OnCheatModeToggled += it.OnCheatModeToggled;
        it._settings = settings;
        it.OnCheatModeToggled(settings.CheatMode);
    }

    private void OnCheatModeToggled(bool _)
    {
        // The settings still know this object after its page has been removed.
        if (this == null) _settings!.OnCheatModeToggled -= OnCheatModeToggled;
        else SceneObject.SetActive(_settings!.IsCheatModeEnabled());
    }
}
