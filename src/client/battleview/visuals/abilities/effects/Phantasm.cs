using System.Collections;
using Art;
using Engine.Views;
using Engine;
using KalnBattle;

namespace KalnClient;

/// <summary>Where a unit has stood, and can return to: a picture of it stays there.</summary>
[Shows(EffectType.Phantasm, EffectType.EchoesFromTheVoid_Revive)]
public class PhantasmEffectVisuals : DefaultTileEffectVisuals
{
    [FromView] public float fadeInDelay = 0.3f;
    private SceneObject? _image;
    private Routine? _appearing;

    /// <summary>How the unit stood, also when it is gone by the time that the effect comes again.</summary>
    private Quaternion? _effectRotation;

    protected virtual Element Element => Element.Psychic;

    /// <summary>Ends at once: the battle goes on while the picture appears.</summary>
    protected override IEnumerator ReceiveEffectInternal()
    {
        Cleanup();
        var source = Utils.Board.Units.Get(TagKey.Effect_SourceId);
        if (TargetTile != null) _image = AfterImage.Stay(source, Element, TargetTile.UnitPositionWithOffset(false));
        if (!source!.IsNullOrDisposed()) _effectRotation = source!.Transform.Rotation;
        _appearing = Run(Appear(source, _effectRotation));
        yield break;
    }

    protected override IEnumerator LoseEffectInternal()
    {
        if (!HasAnotherEffect) Cleanup();
        yield return base.LoseEffectInternal();
    }

    protected override void OnDisabled() => Cleanup();

    protected virtual IEnumerator Appear(UnitView? source, Quaternion? rotation)
    {
        yield return Utils.Flow.Wait.WaitForSeconds(fadeInDelay);
        yield return base.ReceiveEffectInternal();
        if (_effectInstance != null && rotation is { } turn) _effectInstance.Transform.Rotation = turn;
        _image?.SetActive(true);
    }

    /// <summary>What has not appeared yet must not do so afterwards: nobody would take it away.</summary>
    protected virtual void Cleanup()
    {
        if (_appearing != null) Stop(_appearing);
        Destroy(_image);
        (_appearing, _image) = (null, null);
    }
}
