using Engine;

namespace KalnClient;

public enum ButtonSoundType
{
    None = 0,

    /// <summary>Those of its kind.</summary>
    GlobalConfig = 1,

    /// <summary>Its own.</summary>
    Custom = 2,

    /// <summary>Whoever shows it chooses each time.</summary>
    Dynamic = 3,
}

/// <summary>Gives a button, and all that lies on it, other sounds than those that follow from its size.</summary>
public sealed class KalnClickablePreset : Behaviour
{
    private ButtonSoundGlobalConfigType? _chosen;

    public ButtonSoundType ButtonSoundType { get; set; } = ButtonSoundType.GlobalConfig;
    public ButtonSoundGlobalConfigType ButtonSoundGlobalConfigType { get; set; }
    public SoundEvent? CustomOnClickSoundEvent { get; set; }
    public SoundEvent? CustomOnDownSoundEvent { get; set; }

    public static KalnClickablePreset On(Component button, ButtonSoundType type)
    {
        var it = button.GetOrAddComponent<KalnClickablePreset>();
        (it.ButtonSoundType, it._chosen) = (type, null);
        return it;
    }

    public bool IsCustomButtonSound() => ButtonSoundType == ButtonSoundType.Custom;
    public bool IsGlobalConfigButtonSound() => ButtonSoundType == ButtonSoundType.GlobalConfig;

    public void SetSounds(ButtonSoundGlobalConfigType configType)
    {
        if (ButtonSoundType != ButtonSoundType.Dynamic) Log.Write(LogKind.Warning, "SetSounds is called without the button sound type being set to 'Dynamic'!");
        _chosen = configType;
    }

    /// <summary>None for silence.</summary>
    internal ButtonSoundConfig? SoundsOf(SoundPlayer player) =>
        _chosen is { } chosen ? player.GetButtonSounds(chosen)
        : IsCustomButtonSound() ? new(CustomOnClickSoundEvent, CustomOnDownSoundEvent)
        : IsGlobalConfigButtonSound() ? player.GetButtonSounds(ButtonSoundGlobalConfigType) : null;
}

/// <summary>Lets the buttons of every screen be heard.</summary>
public static class ButtonSounds
{
    /// <summary>Touch areas that are lower than this belong to small controls.</summary>
    private const float SmallHeight = 88;

    /// <summary>For the world that is being filled, once.</summary>
    public static void Start()
    {
        Button.AnyPressed.Add(static button => EffectsPlayer.PlaySoundEvent(SoundsOf(button)?.DownSoundEvent));
        Button.AnyClicked.Add(static button => EffectsPlayer.PlaySoundEvent(SoundsOf(button)?.ClickSoundEvent));
    }

    private static ButtonSoundConfig? SoundsOf(Button button) =>
        SoundPlayer.Instance is not { } player ? null : button.GetInParents<KalnClickablePreset>() is { } own ? own.SoundsOf(player) : player.GetButtonSounds(TypeOf(button));

    private static ButtonSoundGlobalConfigType TypeOf(Button button) => button.Get<Explanation>() is { OpensByTap: true } ? ButtonSoundGlobalConfigType.Tooltip
        : button.RectTransform.Rect.Size.Y < SmallHeight ? ButtonSoundGlobalConfigType.Small : ButtonSoundGlobalConfigType.General;
}
