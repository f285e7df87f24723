using Engine;

namespace KalnClient;

/// <summary>Shows one of two pictures. A tap only asks for the other state: whoever hears of it decides.</summary>
public sealed class SimpleToggleButton_ExchangableSprite : Behaviour
{
    public Sprite? EnabledSprite, DisabledSprite;
    public Image Image = null!;
    public Action<bool>? OnToggle;
    private bool _state;

    public void SetState(bool state)
    {
        _state = state;
        Image.Sprite = state ? EnabledSprite : DisabledSprite;
    }

    public void HandleOnToggled() => OnToggle?.Invoke(!_state);
}
