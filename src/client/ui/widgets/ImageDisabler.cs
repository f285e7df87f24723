using Engine;

namespace KalnClient;

/// <summary>Greys out what cannot be used now, as long as there is a reason to or no connection.</summary>
public sealed partial class ImageDisabler : Behaviour
{
    private const float Faint = 0.5f;

    private readonly HashSet<string> _disableLocations = [];
    private bool _enabled = true, _isOnline = true;

    /// <summary>Where the catalogue has a colour for what is switched off.</summary>
    private readonly List<(Image Image, Color Usual)> _usual = [];

    /// <summary>Told whenever the look was applied: true for the usual one.</summary>
    public Signal<bool> OnImageDisablerChanged { get; } = new();

    public bool IsEnabled() => _isOnline && _enabled;

    /// <param name="disableLocation">Who asks for it, and has to take it back. Without one, any <see cref="Enable"/> does when nobody else asks.</param>
    public void Disable(string? disableLocation = null)
    {
        if (disableLocation != null) _disableLocations.Add(disableLocation);
        _enabled = false;
        ShowLook();
    }

    /// <summary>Changes nothing that is seen while somebody else still asks for grey.</summary>
    public void Enable(string? disableLocation = null)
    {
        if (disableLocation != null) _disableLocations.Remove(disableLocation);
        if (_disableLocations.Count > 0) return;
        _enabled = true;
        ShowLook();
    }

    public void SetEnabled(bool enabled = true, string? disableLocation = null)
    {
        if (enabled) Enable(disableLocation);
        else Disable(disableLocation);
    }

    public void OnVisualConnectivityChanged(bool online)
    {
        if (online == _isOnline) return;
        _isOnline = online;
        SetEnabled(_enabled);
    }

    private void ShowLook()
    {
        var color = KalnVisuals.DisabledElementColor();
        GetOrAddComponent<CanvasGroup>().Alpha = IsEnabled() || color != null ? 1 : Faint;
        foreach (var (image, usual) in _usual)
            if (image != null) image.Color = usual;
        _usual.Clear();
        foreach (var image in !IsEnabled() && color != null ? GetInChildren<Image>(true) : [])
        {
            _usual.Add((image, image.Color));
            image.Color = color!.Value;
        }
        OnImageDisablerChanged.Send(IsEnabled());
    }
}
