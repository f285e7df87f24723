using Engine;

namespace KalnClient;

/// <summary>Makes a large unit transparent while it hides the face of another one.</summary>
public sealed class ClearsView : Behaviour
{
    private const float SecondsBetweenLooks = 0.25f, Least = 0.5f, PerSecond = 3;

    private KalnPooledUnitView _unit = null!;
    private FigureCollider _figure = null!;
    private float _untilNextLook;
    private bool _hidesSomebody;

    public static void AddTo(KalnPooledUnitView unit)
    {
        if (unit.Body.Get<ClearsView>() != null || unit.Body.Get<FigureCollider>() is not { } figure) return;
        var it = unit.Body.Add<ClearsView>();
        (it._unit, it._figure) = (unit, figure);
        // The other units are drawn first, because they would not be visible through this one otherwise.
        foreach (var renderer in unit.SkinnedMeshRenderers) renderer.SortingOrder = 1;
    }

    protected override void OnFrame()
    {
        if (_unit.GetFadeEffect() is not { } fade) return;
        if ((_untilNextLook -= Clock.RealDelta) <= 0)
        {
            _untilNextLook = SecondsBetweenLooks;
            var own = _unit.unitStatus.Value;
            _hidesSomebody = SceneObject.FindAll<KalnUnitHud>().Any(other => other != own && other.IsHiddenBy(_figure));
        }
        var step = PerSecond * Clock.RealDelta;
        fade.Share = Math.Clamp(fade.Share + (_hidesSomebody ? -step : step), Least, 1);
    }
}
