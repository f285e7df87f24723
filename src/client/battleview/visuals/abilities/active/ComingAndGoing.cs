using System.Collections;
using Art;
using Engine.Views;
using KalnBattle;

namespace KalnClient;

// Who comes, who goes, and who comes back

[Shows(ActiveAbilityType.AberrantHypermorph)]
public sealed class AberrantHypermorphVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show() => Summon(Arrival.Growing);
}

/// <summary>Breath gathers where somebody will grow out of it, with his eyes on the nearest enemy.</summary>
[Shows(ActiveAbilityType.BreathOfSilence)]
public sealed class BreathOfSilenceVisuals : StyledAbilityVisuals
{
    private const float AttractedParticleFlyTime = 0.7f;

    protected override IEnumerator Show()
    {
        yield return Utils.Actions.Rotate.WaitForCasterRotationTowardsPlayer();
        var arrivals = GetGroupMessagesRecursively(GroupType.AddUnit);
        Utils.Effects.Particles.ShowParticle(Caster, UnitViewPivotPoint.Head, AbilityArt.Effect("burst", Element, 0.5f), doParent: false);
        foreach (var arrival in arrivals) Utils.Effects.Particles.CreateAttractedParticles(AbilityArt.Sparks(Element), Caster.GetPivotPoint(UnitViewPivotPoint.Head), arrival);
        yield return Utils.Flow.Wait.WaitForSeconds(AttractedParticleFlyTime);
        yield return Summon(Arrival.Growing);
        foreach (var unit in Utils.Board.Units.GetUnitsFromMessages(arrivals))
            if (Utils.Board.Units.GetClosestEnemyToUnit(unit) is { } enemy) unit.LookAt(enemy);
    }
}

/// <summary>They fall on the victim from afar, and attack where they land.</summary>
[Shows(ActiveAbilityType.DeathFromAbove)]
public sealed class DeathFromAboveVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        ExecuteRemoveUnitMessages();
        yield return Summon(Arrival.OnWings);
    }
}

[Shows(ActiveAbilityType.EarlyWarningOverride)]
public sealed class EarlyWarningOverrideVisuals() : CallingVisuals(Arrival.OnWings);

/// <summary>The old machine goes, and a new one falls from the sky.</summary>
[Shows(ActiveAbilityType.DutyEternal)]
public sealed class DutyEternalVisuals : StyledAbilityVisuals
{
    private const float UntilOverhead = 0.6f;
    [FromView] public float FadeOut = 0.2f;

    protected override IEnumerator Show()
    {
        Caster.HideHealthAndArmorBar(1);
        Utils.Effects.Fade.FadeOut(Caster, FadeOut);
        if (GetInitialTarget() is { } place)
        {
            ShowSign("eternal", place);
            // The craft that brings it is there first.
            Utils.Flow.Wait.StartManagedCoroutine(PassOver(place.Position, Thing));
            yield return Utils.Flow.Wait.WaitForSeconds(UntilOverhead);
        }
        yield return Summon(Arrival.FromSky);
    }
}

/// <summary>A cry that calls friends, and drives on all who hear it.</summary>
[Shows(ActiveAbilityType.DaGreatHurrok)]
public sealed class DaGreatHurrokVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        yield return Summon(Arrival.FromFar);
        yield return Bless();
    }
}

/// <summary>High through the air to the victim, and a helper stays where it came from.</summary>
[Shows(ActiveAbilityType.ExemplarOfTheMesharo)]
public sealed class ExemplarOfTheMesharoVisuals : StyledAbilityVisuals
{
    private const float Time = 0.7f;

    protected override IEnumerator Show()
    {
        yield return Fly(Time);
        if (RootGroup.GetGroupMessage(GroupType.User_UseAbility) is { } attack)
        {
            // What adds hits to the attack has to be there before.
            yield return Utils.Flow.Execute.ExecuteAndWaitForEffectRefreshMessagesBefore(RootGroup, attack);
            yield return Utils.Flow.Execute.ExecuteNormalAttackWithCustomAnimation(attack, ABaseUnitView.AbilityAnimationType.ActiveAbility);
        }
        yield return Summon();
    }
}

/// <summary>Goes under the ground, and is not seen until it comes up.</summary>
[Shows(ActiveAbilityType.TunnelingHorror, ActiveAbilityType.Burrowers)]
public sealed class BurrowersVisuals : StyledAbilityVisuals
{
    private const float Time = 0.4f;

    protected override IEnumerator Show()
    {
        ShowAt(Caster, "dust", 1.6f);
        Caster.HideHealthAndArmorBar(1);
        Utils.Effects.Fade.FadeOut(Caster, Time);
        yield return Utils.Flow.Wait.WaitForSeconds(Time);
        if (!Caster.IsNullOrDisposed()) Caster.PooledView.ShowPlace(false);
    }
}

/// <summary>Comes up somewhere else, and attacks at once.</summary>
[Shows(ActiveAbilityType.Burrowers_Appear, ActiveAbilityType.TunnelingHorror_Appear)]
public sealed class BurrowersAppearVisuals : AActiveAbilityVisualsBase
{
    private const float FadeTime = 0.25f;

    protected override IEnumerator ExecuteInternal()
    {
        var move = RootGroup.GetStepMessagesRecursively(step => step.Type == StepType.ChangePosition && step.EntityId == Caster.EntityId).FirstOrDefault();
        yield return Utils.Flow.Execute.ExecuteAndWaitForMessages(move!);
        if (Caster!.IsNullOrDisposed()) yield break;
        ShowSign();
        ShowAt(Caster, "dust", 1.6f);
        Crash(Caster, 0.9f);
        Caster.PooledView.ShowPlace(true);
        Caster.PlayFadeIn(fadeTime: FadeTime);
        Caster.SetAnimatorTrigger(Engine.Animator.Hash("Appear"));
        Caster.ShowHealthAndArmorBar();
        yield return Utils.Flow.Wait.WaitForSeconds(FadeTime);
        yield return Utils.Flow.Wait.WaitForCasterIsIdle();
    }
}

[Shows(ActiveAbilityType.AlphaWarrior)]
public sealed class AlphaWarriorVisuals : CallingOnFootVisuals;
[Shows(ActiveAbilityType.CallGnawerSwarms, ActiveAbilityType.CallGnawerSwarms2, ActiveAbilityType.CallGnawerSwarms3)]
public sealed class CallGnawerSwarmsVisuals : CallingOnFootVisuals;

/// <summary>The decoy is just there; whoever believes in it comes on foot.</summary>
[Shows(ActiveAbilityType.CultDemagogue)]
public sealed class CultDemagogueVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        if (GetGroupMessage(GroupType.CultDemagogue_SummonDecoy) is { } decoy) yield return Summon(Arrival.Growing, decoy);
        yield return Summon(Arrival.OnFoot);
    }
}
