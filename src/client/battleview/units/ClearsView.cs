using Engine;

namespace KalnClient;

/// <summary>Makes a unit transparent while it hides the face of another one: a large unit for everybody, and others for those whom players look at.</summary>
public sealed class ClearsView : Behaviour
{
    private const float SecondsBetweenLooks = 0.25f, LeastOfLarge = 0.5f, Least = 0.35f, PerSecond = 3, NearTiles = 6;

    private KalnPooledUnitView _unit = null!;
    private FigureCollider _figure = null!;
    private float _untilNextLook;
    private bool _hidesSomebody, _wasInWay, _isLarge;

    public static void AddTo(KalnPooledUnitView unit, bool isLarge)
    {
        if (unit.Body.Get<FigureCollider>() is not { } figure) return;
        var it = unit.Body.GetOrAddComponent<ClearsView>();
        (it._unit, it._figure, it._isLarge) = (unit, figure, isLarge);
    }

    protected override void OnFrame()
    {
        if (_unit.GetFadeEffect() is not { } fade) return;
        if ((_untilNextLook -= Clock.RealDelta) <= 0)
        {
            _untilNextLook = SecondsBetweenLooks;
            var isInWay = (_isLarge || !_unit.StandsOut) && SceneObject.FindAll<ClearsView>().Any(Hides);
            // Whoever only runs past somebody would flicker.
            if (isInWay == _wasInWay) _hidesSomebody = isInWay;
            _wasInWay = isInWay;
        }
        var step = PerSecond * Clock.RealDelta;
        var share = Math.Clamp(fade.Share + (_hidesSomebody ? -step : step), _isLarge ? LeastOfLarge : Least, 1);
        if (share == fade.Share) return;
        fade.Share = share;
        foreach (var member in _unit.UnitMembers?.Members ?? [])
            if (member.GetFadeEffect() is { } own) own.Share = share;
        // The other units are drawn first, because they would not be visible through this one otherwise.
        foreach (var renderer in _unit.SkinnedMeshRenderers) renderer.SortingOrder = share < 1 ? 1 : 0;
    }

    private bool Hides(ClearsView other) => other != this && (_isLarge || other._unit.StandsOut && Vector3.Distance(other._figure.Transform.Position, _figure.Transform.Position) < NearTiles)
        && other._unit.unitStatus.Value?.IsHiddenBy(_figure) == true;
}
