using System.Collections;
using Art;
using KalnBattle;

namespace KalnClient;

// What helps friends

/// <summary>A roar under which eggs stir, and scales harden.</summary>
[Shows(ActiveAbilityType.DragonCryRed, ActiveAbilityType.DragonCryBlue, ActiveAbilityType.DragonCryGreen, ActiveAbilityType.DragonCryBlack)]
public sealed class DragonCryVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show() => Bless();
}

/// <summary>All fires around end in a shield.</summary>
[Shows(ActiveAbilityType.FlameShield)]
public sealed class FlameShieldVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        yield return Draw([.. GetEffectRefreshingTiles(EffectType.Fire), .. GetRemainingArmorChangingUnits()]);
        yield return Bless();
    }
}

/// <summary>All ice around becomes strength.</summary>
[Shows(ActiveAbilityType.IceAssembly)]
public sealed class IceAssemblyVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        yield return Draw(GetEffectRefreshingTiles(EffectType.Ice));
        yield return Bless();
    }
}

/// <summary>Those of the dark take heart at it, all others despair.</summary>
[Shows(ActiveAbilityType.HornOfDespair)]
public sealed class HornOfDespairVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show() => Resound();
}

/// <summary>The wreck is gone, and its pilot stands there in his machine again.</summary>
[Shows(ActiveAbilityType.MechRepair)]
public sealed class MechRepairVisuals : StyledAbilityVisuals
{
    private const float ClimbTime = 0.45f, ClimbHeight = 4, AsPilot = 0.72f, AsWreck = 0.2f;

    /// <summary>The wreck goes only to come back whole.</summary>
    protected override Element Harm => Element.Nature;

    protected override IEnumerator Show()
    {
        if (GetInitialTarget() is not { } wreck) yield break;
        ShowThing(wreck, Gesture.Sink, 0.7f);
        yield return this.Send([(wreck, "motes")], Element);
        if (Caster!.IsNullOrDisposed()) yield break;
        PewPewSharedVisuals.Of(Caster)?.Resize(AsPilot);
        yield return Utils.Actions.Move.MoveInArcCoroutine(Caster, Caster.Position, wreck.Position, ClimbTime, ClimbHeight, 1.25f);
        // It does not die: he is inside.
        if (wreck is AUnitView { IsDisposed: false } machine) machine.ObjectTransform.LocalScale *= AsWreck;
        ShowAt(wreck, "burst");
        yield return Utils.Flow.Execute.ExecuteAndWaitForMessages(RootGroup.GetGroupMessage(GroupType.MechRepair)!);
        if (Caster.IsNullOrDisposed()) yield break;
        PewPewSharedVisuals.Of(Caster)?.Resize(1);
        ShowAt(Caster, "bless", 1.1f);
        Caster.PlayHealEffect();
    }
}

/// <summary>Those who stand by him take of his strength.</summary>
[Shows(ActiveAbilityType.UnbreakableDuty)]
public sealed class UnbreakableDutyVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        Radiate([.. GetConcerned().Select(other => other.Element).OfType<UnitView>().Where(unit => unit != Caster)]);
        return Bless();
    }
}

/// <summary>They look at their master once more.</summary>
[Shows(ActiveAbilityType.KillCommand)]
public sealed class KillCommandVisuals : StyledAbilityVisuals
{
    protected override string SoundName => "command";
    protected override IEnumerator Show()
    {
        yield return TurnHere(GetRemainingEffectReceivesFor(EffectType.KillCommand_ExtraDmg));
        yield return Bless();
    }
}

/// <summary>The same light heals some and burns others.</summary>
[Shows(ActiveAbilityType.MassHeal)]
public sealed class MassHealVisuals : FlashingVisuals
{
    protected override IEnumerator Show()
    {
        yield return Smite();
        yield return Bless();
    }
}

[Shows(ActiveAbilityType.Rejuvenation)]
public sealed class RejuvenationVisuals() : StyledAbilityVisuals(Move.Bless)
{
    protected override string SoundName => "heal";

    /// <summary>The light of the ability tells it, so that the unit shows no healing of its own.</summary>
    protected override void Heal(IMessage message)
    {
        if (Views.GetActor(message.EntityId) is { } healed) healed.ExecuteWithoutHealEffect(() => base.Heal(message));
        else base.Heal(message);
    }
}

[Shows(ActiveAbilityType.BloodChalice)]
public sealed class BloodChaliceVisuals : BlessAbilityVisuals;
[Shows(ActiveAbilityType.Repair, ActiveAbilityType.BattleTinkererRepair)]
public sealed class RepairVisuals : BlessAbilityVisuals;
[Shows(ActiveAbilityType.WarHowl)]
public sealed class WarHowlVisuals : BlessAbilityVisuals;
[Shows(ActiveAbilityType.Heal)]
public sealed class NormalHealVisuals : BlessAbilityVisuals;
[Shows(ActiveAbilityType.RoyalFanfare)]
public sealed class RoyalFanfareVisuals : BlessAbilityVisuals;
[Shows(ActiveAbilityType.SorcerousFacade)]
public sealed class SorcerousFacadeVisuals : BlessAbilityVisuals;
[Shows(ActiveAbilityType.WarConstruct)]
public sealed class WarConstructVisuals : StyledAbilityVisuals;
