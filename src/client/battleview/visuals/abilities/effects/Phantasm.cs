using System.Collections;
using Art;
using Engine;
using KalnBattle;

namespace KalnClient;

/// <summary>Shows an image of a unit at its former place, to which it can return.</summary>
[Shows(EffectType.Phantasm, EffectType.EchoesFromTheVoid_Revive)]
public class PhantasmEffectVisuals : DefaultTileEffectVisuals
{
    public float fadeInDelay = 0.3f;
    private SceneObject? _image;
    private Routine? _appearing;

    /// <summary>The unit's direction. It is stored, because the unit may be gone when the effect is renewed.</summary>
    private Quaternion? _effectRotation;

    protected virtual Element Element => Element.Psychic;

    /// <summary>Creates the image. The battle continues while it fades in.</summary>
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

    /// <summary>Removes the image. One that is only about to appear has to be stopped, because it would never be removed otherwise.</summary>
    protected virtual void Cleanup()
    {
        if (_appearing != null) Stop(_appearing);
        Destroy(_image);
        (_appearing, _image) = (null, null);
    }
}
