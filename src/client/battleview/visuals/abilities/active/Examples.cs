using System.Collections;
using Engine.Views;
using KalnBattle;

namespace KalnClient;

// One ability of each kind. What they have in common with others of the kind is a move of their base; here stands only what is theirs.

/// <summary>A heavy blow from near.</summary>
[Shows(ActiveAbilityType.BladeOfOstrevan)]
public sealed class BladeOfOstrevanVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show() => Blow();
}

/// <summary>The blade passes all who stand around.</summary>
[Shows(ActiveAbilityType.ScytheOfDust)]
public sealed class ScytheOfDustVisuals : StyledAbilityVisuals
{
    [FromView] public float ArcTime = 0.4f;

    protected override IEnumerator Show() => Sweep(ArcTime);
}

/// <summary>His own blood first, and then across the board in one go.</summary>
[Shows(ActiveAbilityType.BlackRage)]
public sealed class BlackRageVisuals : StyledAbilityVisuals
{
    protected override bool RunsFirst => true;

    protected override IEnumerator Show()
    {
        Utils.Flow.Wait.StartManagedCoroutine(Utils.Effects.Camera.PlayRepeatedCameraShakes(AbilityVisualsUtils.CameraShake.Default, 0.15f, 3, 0.7f));
        yield return Bleed();
        yield return Charge();
    }

    /// <summary>Everybody looks at his face now, so nothing comes over it but the number.</summary>
    private IEnumerator Bleed()
    {
        if (Caster!.IsNullOrDisposed() || Caster.IsDead()) yield break;
        var price = RootGroup.GetStepMessagesRecursively(step =>
            step.Type == StepType.ChangeStats && step.EntityId == Caster.EntityId && !step.WasExecuted && step.Tags.ContainsKey(TagKey.UnitStats_RemainingHealth) && !IsOfAnother(step));
        if (price.Count == 0) yield break;
        Caster.PlayOnlyHitAnimation();
        ShowAt(Caster, "slash", 0.8f);
        yield return Utils.Flow.Execute.ExecuteAndWaitForMessagesInSequence(price);
    }

    /// <summary>Whoever answers him shows that himself.</summary>
    private bool IsOfAnother(IMessage message)
    {
        for (IMessage? at = message.Parent; at != null && at != RootGroup; at = at.Parent)
            if (at.Group?.Type == GroupType.Ability_Power) return true;
        return false;
    }
}

/// <summary>The way to the target in one go, and through whoever stands at its end.</summary>
[Shows(ActiveAbilityType.RammingSpeed)]
public sealed class RammingSpeedVisuals : StyledAbilityVisuals
{
    protected override bool RunsFirst => true;
    [FromView] public float DelayAfterStartupFx = 0.1f;

    protected override IEnumerator Show()
    {
        ShowAt(Caster, "ring", 0.8f);
        yield return Utils.Flow.Wait.WaitForSeconds(DelayAfterStartupFx);
        yield return Charge(rams: true);
        yield return Utils.Flow.Execute.ExecuteAndWaitPassiveAbilityTargetingCaster(MainGroup);
    }
}

/// <summary>A single shot that also throws its victim back.</summary>
[Shows(ActiveAbilityType.MortisRound)]
public sealed class MortisRoundVisuals : StyledAbilityVisuals
{
    protected override GroupMessage GetMainGroup() => RootGroup.GetGroupMessage(GroupType.MortisRound_AttackAndPush) ?? RootGroup;

    protected override IEnumerator Show()
    {
        yield return Shot();
        Push();
    }
}

/// <summary>As many shots as there are hits, to all sides.</summary>
[Shows(ActiveAbilityType.MultiThreatEliminator)]
public sealed class MultiThreatEliminatorVisuals : StyledAbilityVisuals
{
    [FromView] public float DelayBetweenShots = 0.09f;

    protected override IEnumerator Show() => Salvo(DelayBetweenShots);
}

/// <summary>Shells fall tile by tile, and poison what they hit.</summary>
[Shows(ActiveAbilityType.RadBombardment)]
public sealed class RadBombardmentVisuals : StyledAbilityVisuals
{
    [FromView] public float DelayBetweenTile = 0.2f;

    protected override IEnumerator Show() => Bombard(DelayBetweenTile, withGround: true);
}

/// <summary>A cloud that goes from one to the next.</summary>
[Shows(ActiveAbilityType.PlagueWind, ActiveAbilityType.GavrusksPlagueWind)]
public sealed class PlagueWindVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show() => Spread();
}

/// <summary>Somebody leaps out of the caster.</summary>
[Shows(ActiveAbilityType.ScarabSummon)]
public sealed class ScarabSummonVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show() => Summon(Arrival.OutOfCaster);
}

/// <summary>Over everybody's head, and down on the victim.</summary>
[Shows(ActiveAbilityType.SkyStrike)]
public sealed class SkyStrikeVisuals : StyledAbilityVisuals
{
    protected override bool RunsFirst => true;
    [FromView] public float JumpTime = 0.4f, JumpHeight = 7;

    /// <summary>Whoever stands beside his victim already comes from the sky all the same.</summary>
    protected override IEnumerator Show()
    {
        yield return OwnMoves().Count > 0 ? Leap(JumpTime, JumpHeight) : Dive(JumpHeight);
        yield return Utils.Flow.Execute.ExecuteAndWaitPassiveAbilityTargetingCaster(MainGroup);
    }
}

/// <summary>Light for all who fight beside the caster.</summary>
[Shows(ActiveAbilityType.MightOfHeroes)]
public sealed class MightOfHeroesVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show() => Bless();
}

/// <summary>Mines are thrown where they will wait. Those that lie there already go off instead, each with its own burst.</summary>
[Shows(ActiveAbilityType.BioMinefield)]
public sealed class BioMinefieldVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show() => Summon(Arrival.Thrown);
}
