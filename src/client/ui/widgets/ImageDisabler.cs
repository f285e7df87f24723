using Engine;

namespace KalnClient;

/// <summary>Greys out something that cannot be used now, while any of its owners demands it or there is no connection.</summary>
public sealed partial class ImageDisabler : Behaviour
{
    private const float Faint = 0.5f;

    private readonly HashSet<string> _disableLocations = [];
    private bool _enabled = true, _isOnline = true;

    /// <summary>The usual look of images for which the catalogue has another one when they are disabled.</summary>
    private readonly List<(Image Image, Color Color, Material? Material)> _usual = [];

    /// <summary>Called whenever the look is applied, with true for the usual look.</summary>
    public Signal<bool> OnImageDisablerChanged { get; } = new();

    public bool IsEnabled() => _isOnline && _enabled;

    /// <param name="disableLocation">The name of the owner that demands grey, and later has to enable the object with the same name. Null needs no name to enable it again.</param>
    public void Disable(string? disableLocation = null)
    {
        if (disableLocation != null) _disableLocations.Add(disableLocation);
        _enabled = false;
        ShowLook();
    }

    /// <summary>The object stays grey while another owner still demands it.</summary>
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
        var (color, material) = (KalnVisuals.DisabledElementColor(), KalnVisuals.DisabledElementMaterial);
        var hasLook = color != null || material != null;
        GetOrAddComponent<CanvasGroup>().Alpha = IsEnabled() || hasLook ? 1 : Faint;
        foreach (var (image, usual, own) in _usual)
            if (image != null) (image.Color, image.Material) = (usual, own);
        _usual.Clear();
        foreach (var image in !IsEnabled() && hasLook ? GetInChildren<Image>(true) : [])
        {
            _usual.Add((image, image.Color, image.Material));
            (image.Color, image.Material) = (color ?? image.Color, material ?? image.Material);
        }
        OnImageDisablerChanged.Send(IsEnabled());
    }
}
