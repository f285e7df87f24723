using Engine;

namespace KalnClient;

public enum ButtonSoundType
{
    None = 0,

    /// <summary>The button has the sounds of its kind.</summary>
    GlobalConfig = 1,

    /// <summary>The button has its own sounds.</summary>
    Custom = 2,

    /// <summary>The sounds are set each time when the button is shown.</summary>
    Dynamic = 3,
}

/// <summary>Gives a button and its children other sounds than those for its size.</summary>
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

    /// <summary>Returns null for silence.</summary>
    internal ButtonSoundConfig? SoundsOf(SoundPlayer player) =>
        _chosen is { } chosen ? player.GetButtonSounds(chosen)
        : IsCustomButtonSound() ? new(CustomOnClickSoundEvent, CustomOnDownSoundEvent)
        : IsGlobalConfigButtonSound() ? player.GetButtonSounds(ButtonSoundGlobalConfigType) : null;
}

/// <summary>Plays the sounds of all buttons.</summary>
public static class ButtonSounds
{
    /// <summary>Buttons that are lower than this count as small.</summary>
    private const float SmallHeight = 88;

    /// <summary>Starts for the world that is being created. It has to be called once.</summary>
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
