/*
 * Links a frightened unit to the smoke of the effect's owner: it finds the owner's visuals when
 * the effect arrives, adds its unit to their targets, and removes it again through the stored
 * reference when the effect ends.
 */
using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>Tells the visuals of the effect's owner which unit is frightened.</summary>
[Shows(EffectType.FearedInterrogator_Target)]
public sealed class FearedInterrogatorEffectVisuals : DefaultUnitEffectVisuals
{
    private FearedInterrogatorEffectOwnerVisuals? _valdrekVisual;

    protected override IEnumerator ReceiveEffectInternal()
    {
        if (Utils.Board.Units.Get(TagKey.Effect_SourceId) is { } source && TargetUnit != null)
        {
            var name = EffectType.FearedInterrogator_Owner.ToString();
            // The name picks the right visuals among the owner's children. If none match, the
            // reference found earlier is kept.
            _valdrekVisual = Array.Find(
                source.ContainerTransform.GetInChildren<FearedInterrogatorEffectOwnerVisuals>(), visuals => visuals.SceneObject.Name == name) ?? _valdrekVisual;
            _valdrekVisual?.AddTargetToList(TargetUnit);
        }
        yield return base.ReceiveEffectInternal();
    }

    protected override IEnumerator LoseEffectInternal()
    {
        if (TargetUnit != null) _valdrekVisual?.RemoveTargetFromList(TargetUnit);
        yield return base.LoseEffectInternal();
    }
}
