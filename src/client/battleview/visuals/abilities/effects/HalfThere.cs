/*
 * Shows a unit as a faint figure with a glow at its feet until it has fully arrived.
 * ReceiveEffectInternal makes it transparent and creates the glow. Deactivating and losing the
 * effect both lead to Appear, which removes the glow and fades the unit in, so whichever comes
 * first does the work. A flying unit then flies in from outside the board, unless an ability has
 * already shown its journey.
 */
using System.Collections;
using Engine;
using KalnBattle;

namespace KalnClient;

/// <summary>The unit is already at its destination but can't be attacked yet.</summary>
public abstract class HalfThereEffectVisuals : StyledEffectVisuals
{
    private const float Seen = 0.35f, FadeTime = 0.25f, DelayBeforeFlight = 0.1f, Speed = 60, SizeMultiplier = 2, Height = 7, CloakTime = 0.1f, Landing = 0.9f, ShimmerTime = 0.2f;
    private SceneObject? _glow;
    private TeleportEffectFadeControl? _shimmer;

    protected override IEnumerator ReceiveEffectInternal()
    {
        yield return base.ReceiveEffectInternal();
        if (TargetUnit is not { IsDisposed: false }) yield break;
        TargetUnit.GetFadeEffect()?.SetAlphaAmount(Seen);
        // If the effect is received again, only the transparency is renewed; the glow is not
        // created twice.
        if (_glow != null) yield break;
        var isCloaked = TargetUnit.HasCloak();
        _glow = Utils.Effects.Instantiate.InstantiateEffectOn(
            isCloaked ? AbilityArt.LastingEffect("thicket", Art.Element.Nature, 0.9f) : AbilityArt.LastingEffect("aura", Element, 0.9f), TargetUnit, UnitViewPivotPoint.Base);
        // A cloaked unit gets no shimmer, so Appear later simply fades its glow out.
        if (isCloaked || _glow == null) yield break;
        var fade = _glow.Add<MeshAlphaAnimation>();
        fade.InitWithRenderers(_glow.GetInChildren<Renderer>(inactive: true));
        _shimmer = _glow.Add<TeleportEffectFadeControl>();
        // Only the body is transparent. Its shadow stays where the unit will stand.
        _shimmer.Init(fade, [.. (TargetUnit.GetFadeEffect()?.MeshRenderers ?? []).Where(it => it != null && it is not SkinnedMeshRenderer && it.SceneObject.Name != "Blob_Shadow")]);
        // The renderers collected above stay hidden until Appear shows them again. Skinned meshes
        // and the shadow are left out of that list.
        _shimmer.HideAdditionalRenderers(true);
    }

    protected override IEnumerator DeactivateEffectInternal() => Appear();

    protected override IEnumerator LoseEffectInternal()
    {
        yield return Appear();
        yield return base.LoseEffectInternal();
    }

    private IEnumerator Appear()
    {
        if (_glow == null) yield break;
        // The fields are copied and cleared before the first wait. A second call, even during this
        // one, finds no glow and ends at once.
        var (glow, shimmer, isCloaked) = (_glow, _shimmer, TargetUnit is { IsDisposed: false } && TargetUnit.HasCloak());
        (_glow, _shimmer) = (null, null);
        if (isCloaked)
        {
            // The unit was here all the time and only drops its cloak.
            TargetUnit.PlayFadeIn(fadeTime: CloakTime);
            yield return Utils.Flow.Wait.WaitForSeconds(CloakTime);
        }
        if (shimmer == null) Utils.Effects.Fade.FadeOutAndDestroy(glow);
        else
        {
            yield return shimmer.WaitForFadeOut(ShimmerTime);
            // The hidden parts have to be shown again before the control is destroyed along with
            // the glow.
            shimmer.HideAdditionalRenderers(false);
            EngineObject.Destroy(glow);
        }
        // A cloaked unit has already faded in above, and the waits may have outlived the unit.
        if (isCloaked || TargetUnit is not { IsDisposed: false }) yield break;
        TargetUnit.PlayFadeIn(fadeTime: FadeTime);
        // Units on foot get a column of light. A flying unit that was brought here gets neither
        // the column nor a flight.
        if (!TargetUnit.Traits.Contains(UnitTrait.Flying)) this.ShowAt(TargetUnit, "column", Element);
        else if (!IsBrought) yield return FlyIn(TargetUnit, TargetUnit.Position);
    }

    /// <summary>Whether an ability has brought the unit here, which shows the movement itself.</summary>
    private bool IsBrought => Step?.Parent?.Parent?.GetGroupMessages(GroupType.Ability_Power)
        .Exists(group => group.Source is nameof(ActiveAbilityType.HammerOfWrath) or nameof(ActiveAbilityType.LightOfCaldreth)) == true;

    /// <summary>Lets a flying unit come from beyond the edge of the board, since it needs no portal.</summary>
    private IEnumerator FlyIn(UnitView unit, Vector3 place)
    {
        // The normal size is stored before the flight changes it, since every step is calculated
        // from it.
        var (start, size) = (Utils.Actions.Move.GetFlyStartPositionTopBottom(unit) + new Vector3(0, Height, 0), unit.ObjectTransform.LocalScale);
        var isLanding = false;
        unit.HideHealthAndArmorBar(1);
        try
        {
            // Moves the unit to the start before the delay, so that it doesn't wait at its
            // destination.
            Fly(0);
            yield return Utils.Flow.Wait.WaitForSeconds(DelayBeforeFlight);
            unit.SetAnimatorParameter("Move", true);
            // The duration follows from the distance on the ground, without the height: 30 units
            // at a speed of 60 take half a second.
            yield return AbilityVisualsUtils.MoveActions.Over(((place - start) with { Y = 0 }).Length() / Speed, Fly);
            this.ShowAt(unit, "dust", Element, 1.3f);
        }
        finally
        {
            // Sets the final position, even if the flight was stopped early.
            Fly(1);
            if (!unit.IsDisposed)
            {
                unit.SetAnimatorParameter("Move", false);
                unit.ShowHealthAndArmorBar();
            }
        }

        // Places the unit for a share of the flight from 0 to 1. Its size falls from double at 0
        // to 1.5 times at 0.5 and normal at 1. The landing animation starts once, at the first
        // share of 0.9 or more, which may be the final call if the flight is cut short.
        void Fly(float share)
        {
            if (unit.IsDisposed) return;
            if (share >= Landing && !isLanding)
            {
                isLanding = true;
                unit.SetAnimatorTrigger(Animator.Hash("Land"));
            }
            unit.UpdatePosition(Vector3.Lerp(start, place, share));
            // The unit is larger near the camera.
            unit.ObjectTransform.LocalScale = size * (SizeMultiplier + (1 - SizeMultiplier) * share);
        }
    }
}
