using Engine;

namespace KalnClient;

/// <summary>Greys out what cannot be used now, as long as there is a reason to.</summary>
public sealed partial class ImageDisabler : Behaviour
{
    private readonly HashSet<string> _reasons = [];

    public void Disable(string reason = "") => Change(() => _reasons.Add(reason));
    public void Enable(string reason = "") => Change(() => _reasons.Remove(reason));
    public void SetEnabled(bool enabled, string reason = "") => Change(() => enabled ? _reasons.Remove(reason) : _reasons.Add(reason));

    private void Change(Func<bool> change)
    {
        change();
        GetOrAddComponent<CanvasGroup>().Alpha = _reasons.Count > 0 ? 0.5f : 1;
    }
}
