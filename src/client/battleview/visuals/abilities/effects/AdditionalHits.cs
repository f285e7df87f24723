using System.Collections;
using Art;
using Engine;
using Engine.Views;
using KalnBattle;

namespace KalnClient;

/// <summary>Extra hits: what a recipe starts goes on by itself, and what it leaves out is played after it.</summary>
public abstract class AdditionalHitsVisuals : DefaultUnitEffectVisuals
{
    protected const float Pause = 0.1f;

    protected override IEnumerator ExecuteAdditionalHitsInternal(GroupMessage groupMessage)
    {
        var damage = groupMessage.GetGroupMessages(GroupType.Damage);
        if (damage.Count > 0) yield return Hit(damage);
    }

    protected abstract IEnumerator Hit(List<GroupMessage> damage);

    protected IEnumerator HitWhenIdle(List<GroupMessage> damage, Element element, Action? before = null)
    {
        yield return Utils.Flow.Wait.WaitForIdle(TargetUnit);
        yield return Utils.Flow.Wait.WaitForSeconds(Pause);
        before?.Invoke();
        yield return Strike(damage, element);
    }

    protected IEnumerator Strike(List<GroupMessage> damage, Element element)
    {
        foreach (var hit in damage)
        {
            this.ShowAt(Utils.Board.Units.Get(hit), "slash", element, 0.8f);
            Utils.Flow.Execute.ExecuteMessage(hit);
            yield return Utils.Flow.Wait.WaitForSeconds(Pause);
        }
    }
}

[Shows(EffectType.CordClaw_AdditionHits)]
public sealed class CordClaw_AdditionHitsEffectVisuals : AdditionalHitsVisuals
{
    [FromView] public float Delay = 0.3f;

    protected override IEnumerator ReceiveEffectInternal() { yield break; }
    protected override IEnumerator LoseEffectInternal() { yield break; }

    protected override IEnumerator Hit(List<GroupMessage> damage)
    {
        yield return Utils.Flow.Wait.WaitForSeconds(Delay);
        foreach (var hit in damage)
        {
            this.ShowAt(Utils.Board.Tiles.Get(hit), "slash", Element.Steel);
            Utils.Flow.Execute.ExecuteMessage(hit);
            yield return Utils.Flow.Wait.WaitForSeconds(Pause);
        }
    }
}

[Shows(EffectType.ExemplarOfTheMesharo_AdditionalHits)]
public sealed class ExemplarOfTheMesharoAdditionalHitsEffectVisuals : AdditionalHitsVisuals
{
    [FromView] public ProjectileAnimationEventConfig ProjectileConfig = null!;

    /// <summary>Seconds from the last shot to the shake.</summary>
    [FromView] public float ShakeDelay = 0.2f;

    protected override IEnumerator Hit(List<GroupMessage> damage)
    {
        yield return Utils.Flow.Wait.WaitForGenericAnimationEvent(TargetUnit, "StartSpawning", delay1Frame: true);
        yield return Utils.Flow.Wait.WaitForSeconds(Pause);
        yield return Utils.Actions.Attack.SpawnProjectilesForDamageMessagesAndAnimationEvents(ProjectileConfig, damage, "fire2", "fire_remaining2");
        yield return Utils.Flow.Wait.WaitForSeconds(ShakeDelay);
        Utils.Effects.Camera.PlayDefaultCameraShake();
    }
}

[Shows(EffectType.FearOfTheUnseen_ExtraDamage)]
public sealed class FearOfTheUnseenExtraDamageEffectVisuals : AdditionalHitsVisuals
{
    [FromView] public float Delay = 0.2f;

    protected override IEnumerator Hit(List<GroupMessage> damage)
    {
        yield return Utils.Flow.Wait.WaitForSeconds(Delay);
        yield return Strike(damage, Element.Psychic);
    }
}

[Shows(EffectType.InfernalPacts_AdditionalHits)]
public sealed class InfernalPactsEffectVisuals : AdditionalHitsVisuals
{
    protected override IEnumerator Hit(List<GroupMessage> damage) => HitWhenIdle(damage, Element.Fire);
}

[Shows(EffectType.SorcerousFacade_AdditionalHits)]
public sealed class SorcerousFacadeEffectVisuals : AdditionalHitsVisuals
{
    protected override IEnumerator Hit(List<GroupMessage> damage) => HitWhenIdle(damage, Element.Psychic);
}

/// <summary>Turns to the target and strikes; the hits themselves are played afterwards.</summary>
[Shows(EffectType.DovozHound_AdditionalHits)]
public sealed class DovozHoundAdditionalHitsEffectVisuals : AdditionalHitsVisuals
{
    [FromView] public SceneObject DamageFX = null!;

    protected override IEnumerator Hit(List<GroupMessage> damage)
    {
        var victim = Utils.Board.Units.Get(damage[0].EntityId);
        if (TargetUnit!.IsNullOrDisposed()) yield break;
        yield return Utils.Actions.Rotate.WaitForUnitRotation(TargetUnit, victim);
        yield return Utils.Flow.Wait.WaitForIdle(TargetUnit);
        Utils.Actions.Animate.StartPassiveAbilityAnimation(TargetUnit);
        yield return Utils.Flow.Wait.WaitForGenericAnimationEvent(TargetUnit, "fire", delay1Frame: true);
        Utils.Effects.Instantiate.CreateHitEffectForUnit(DamageFX, CreateObjectPosition.TargetChest, victim);
    }
}

/// <summary>Hits together with the last shots of the attacker.</summary>
[Shows(EffectType.MasterAnnihilator_extraHit)]
public sealed class MasterAnnihilator_extraHitEffectVisuals : DefaultTriggeredEffectVisuals
{
    protected override IEnumerator ExecuteAdditionalHitsInternal(GroupMessage groupMessage)
    {
        var damage = groupMessage.GetGroupMessages(GroupType.Damage);
        var attacker = Utils.Stream.Info.GetUnit(groupMessage.GetStepMessage(StepType.Info), TagKey.Attacker_Id);
        if (damage.Count == 0 || attacker == null) yield break;
        yield return Utils.Flow.Wait.WaitForGenericAnimationEvent(attacker, "fire_remaining", delay1Frame: true);
        Utils.Flow.Execute.ExecuteMessagesInSequence(damage);
    }
}
