using Engine;

namespace KalnClient;

/// <summary>What it stands on is there only in cheat mode, also when that changes meanwhile.</summary>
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
        // Settings stay when a page goes.
        if (this == null) _settings!.OnCheatModeToggled -= OnCheatModeToggled;
        else SceneObject.SetActive(_settings!.IsCheatModeEnabled());
    }
}
