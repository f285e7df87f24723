using Engine;

namespace KalnClient;

/// <summary>Lets the buttons of every screen be heard.</summary>
public static class ButtonSounds
{
    /// <summary>Touch areas that are lower than this belong to small controls.</summary>
    private const float SmallHeight = 88;

    /// <summary>For the world that is being filled, once.</summary>
    public static void Start()
    {
        Button.AnyPressed.Add(static button => SoundPlayer.Instance?.PlaySfx(SoundPlayer.Instance.GetButtonSounds(TypeOf(button))?.DownSoundEvent));
        Button.AnyClicked.Add(static button => SoundPlayer.Instance?.PlaySfx(SoundPlayer.Instance.GetButtonSounds(TypeOf(button))?.ClickSoundEvent));
    }

    private static ButtonSoundGlobalConfigType TypeOf(Button button) => button.GetInParents<HeroWidget>() is { } hero ? hero.ButtonSoundType : button.Get<Explanation>() != null ? ButtonSoundGlobalConfigType.Tooltip
        : button.RectTransform.Rect.Size.Y < SmallHeight ? ButtonSoundGlobalConfigType.Small : ButtonSoundGlobalConfigType.General;
}
