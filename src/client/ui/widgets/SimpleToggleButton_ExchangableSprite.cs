using Engine;

namespace KalnClient;

/// <summary>A button that shows one of two pictures. A tap only asks for the other state, which the listener has to set.</summary>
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
