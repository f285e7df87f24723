/*
 * Answers a blocked attack with a thrust of the shield. Receiving the effect subscribes to the
 * unit's block event, and losing the last such effect unsubscribes. In between, OnBlock plays the
 * thrust and starts a coroutine that makes the attacker flinch a moment later.
 */
using System.Collections;
using Engine;
using KalnBattle;

namespace KalnClient;

/// <summary>The shield blocks an attack and hurts the attacker.</summary>
[Shows(EffectType.AnvilShield_AdditionalBlock)]
public sealed class AnvilShieldEffectVisual : StyledEffectVisuals
{
    private const float HitAnimationDelay = 0.2f, BetweenThrusts = 0.8f;
    /// <summary>
    /// The unit subscribed to, kept so that the handler is removed from that same unit. Null means
    /// not subscribed, which prevents a second subscription.
    /// </summary>
    private UnitView? _watched;
    /// <summary>
    /// Starts one interval back, so that a block at time 0 is answered.
    /// </summary>
    private float _thrustAt = -BetweenThrusts;

    protected override IEnumerator ReceiveEffectInternal()
    {
        if (_watched == null && TargetUnit != null) (_watched = TargetUnit).OnBlockAnimationPlay += OnBlock;
        return base.ReceiveEffectInternal();
    }

    protected override IEnumerator LoseEffectInternal()
    {
        if (_watched != null && !HasAnotherEffect)
        {
            _watched.OnBlockAnimationPlay -= OnBlock;
            _watched = null;
        }
        return base.LoseEffectInternal();
    }

    private void OnBlock(Vector3? from, UnitView attacker)
    {
        // An attack with many hits is answered by a single thrust of the shield.
        if (TargetUnit.IsNullOrDisposed() || Clock.Now - _thrustAt is >= 0 and < BetweenThrusts) return;
        // With a thrust at 10.0, a block at 10.3 is passed over and one at 10.9 is answered.
        // Skipped blocks do not extend the interval.
        _thrustAt = Clock.Now;
        TargetUnit.StartAbilityAnimationWithTimeline(ABaseUnitView.AbilityAnimationType.PassiveAbility, UnitTimelines.Type.Ability2);
        this.ShowAt(TargetUnit, "ward", Element, 0.8f);
        Run(PlayAttackerHit(attacker));
    }

    private IEnumerator PlayAttackerHit(UnitView attacker)
    {
        yield return Utils.Flow.Wait.WaitForSeconds(HitAnimationDelay);
        // The attacker may have gone during the delay.
        if (attacker.IsNullOrDisposed()) yield break;
        attacker.PlayOnlyHitAnimation();
        this.ShowAt(attacker, "slash", Element, 0.7f);
    }
}
