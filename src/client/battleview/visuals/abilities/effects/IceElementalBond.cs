using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>A line holds the two together. The bond ends with one of them.</summary>
[Shows(EffectType.IceElementalBond)]
public sealed class IceElementalBondVisuals() : PosingEffectVisuals("SummonStart")
{
    private PersistentLineRenderer? _line;

    protected override IEnumerator ReceiveEffectInternal()
    {
        yield return base.ReceiveEffectInternal();
        ShowBond();
        if (_line == null && !TargetUnit.IsNullOrDisposed() && Utils.Stream.Info.GetUnit(Step, TagKey.BondEffect_BondedId) is { IsDisposed: false } other)
            _line = Utils.Effects.Instantiate.ShowLineRendererBetween(TargetUnit, other, AbilityArt.Line(Element));
    }

    protected override IEnumerator LoseEffectInternal()
    {
        RemoveLine();
        return base.LoseEffectInternal();
    }

    protected override void OnDestroyed()
    {
        RemoveLine();
        base.OnDestroyed();
    }

    private void RemoveLine()
    {
        if (_line != null) Destroy(_line.SceneObject);
        _line = null;
    }
}
