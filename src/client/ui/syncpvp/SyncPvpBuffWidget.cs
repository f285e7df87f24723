using Art;
using Engine;
using Engine.Views;
using KalnBattle;

namespace KalnClient;

/// <summary>An ability that helps both sides in a live match. A tap or a resting mouse shows its description.</summary>
public sealed class SyncPvpBuffWidget : PoolableWidget
{
    /// <param name="OnClick">Called with the object beside which the description is shown.</param>
    public sealed record ViewData(TriggeredAbilityType AbilityType, Action<SceneObject>? OnClick)
    {
        /// <summary>Two entries are equal when they show the same ability, whatever their callbacks are.</summary>
        public bool Equals(ViewData? other) => other?.AbilityType == AbilityType;
        public override int GetHashCode() => (int)AbilityType;
    }

    private Image _buffImage = null!;
    private ViewData? _data;

    public void Show(ViewData data)
    {
        _data = data;
        SceneObject.SetActive(true);
        SceneObject.Name = $"{data.AbilityType}";
        _buffImage.Sprite = IconArt.Get("passive", $"{data.AbilityType}");
    }

    public void HandleOnClick() => _data?.OnClick?.Invoke(SceneObject);

    public void Hide()
    {
        Unload();
        SceneObject.SetActive(false);
    }

    public void Unload() => (_data, _buffImage.Sprite) = (null, null);

    public override void ReturnToPool()
    {
        Unload();
        base.ReturnToPool();
    }

    protected override void Build()
    {
        _buffImage = Shape.New<Image>("Buff", "icon", this).Stretch();
        _buffImage.Tell(HandleOnClick);
    }
}
