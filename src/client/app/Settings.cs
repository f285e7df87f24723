using KalnMeta;

namespace KalnClient;

public enum BattleSpeed { Normal = 0, Faster = 1, Fastest = 2 }

/// <summary>What stays on the device: the player's preferences and the switches of developers.</summary>
public sealed partial class Settings
{
    private readonly HashSet<FeatureToggle> _featureToggles = [];
    private BattleSpeed _battleSpeed;
    private float _screenShake = 1;

    /// <summary>Whether this build knows the switches of developers at all.</summary>
    public bool AllowCheatMode { get; init; }
    public bool CheatMode { get; set; }

    public bool IsCheatModeEnabled() => AllowCheatMode && (CheatMode || _featureToggles.Contains(FeatureToggle.MemoryDebugControls));
    public bool IsFeatureToggleEnabled(FeatureToggle toggle) => AllowCheatMode && _featureToggles.Contains(toggle);

    public void SetFeatureToggle(FeatureToggle toggle, bool isOn)
    {
        if (isOn) _featureToggles.Add(toggle);
        else _featureToggles.Remove(toggle);
    }

    /// <summary>0 switches the shaking of the battle's camera off.</summary>
    public float GetScreenShake() => _screenShake;
    public void SetScreenShake(float share) => _screenShake = Math.Clamp(share, 0, 1);

    public BattleSpeed GetGameSpeed() => _battleSpeed;
    public static float GetGameSpeed(BattleSpeed speed) => speed switch { BattleSpeed.Fastest => 2, BattleSpeed.Faster => 1.5f, _ => 1 };
    public float GetGameSpeedValue() => GetGameSpeed(_battleSpeed);
    public void SetGameSpeed(BattleSpeed speed) => _battleSpeed = speed;

    /// <summary>The slowest choice that is about as fast.</summary>
    public void SetGameSpeed(float speed) =>
        SetGameSpeed(Enum.GetValues<BattleSpeed>().Cast<BattleSpeed?>().FirstOrDefault(choice => GetGameSpeed(choice!.Value) > speed - 0.1f) ?? BattleSpeed.Fastest);
}
