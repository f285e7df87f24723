using System.Collections;
using Art;
using KalnBattle;

namespace KalnClient;

// What helps friends

public sealed class BloodChaliceVisuals() : StyledAbilityVisuals(Element.Blood, "chalice", Move.Bless);

/// <summary>A roar under which eggs stir, and scales harden.</summary>
[Shows(ActiveAbilityType.DragonCryRed, ActiveAbilityType.DragonCryBlue, ActiveAbilityType.DragonCryGreen, ActiveAbilityType.DragonCryBlack)]
public sealed class DragonCryVisuals : StyledAbilityVisuals
{
    protected override string Thing => DragonColor.Paint("egg", Name);
    protected override string Sign => DragonColor.Paint("dragon", Name);
    protected override Element? Own => DragonColor.Of(Name);
    protected override IEnumerator Show() => Bless();
}

/// <summary>Dragons, their eggs and all that they do say at the end of their names which colour they have.</summary>
internal static class DragonColor
{
    public static Element Of(string name) =>
        name.EndsWith("Red", StringComparison.Ordinal) ? Element.Blood : name.EndsWith("Blue", StringComparison.Ordinal) ? Element.Plasma : name.EndsWith("Green", StringComparison.Ordinal)
            ? Element.Nature : Element.Psychic;

    /// <summary>The thing as it belongs to such a dragon.</summary>
    public static string Paint(string thing, string name) => name.EndsWith("Black", StringComparison.Ordinal) ? "black " + thing : thing;
}

/// <summary>All fires around end in a shield.</summary>
public sealed class FlameShieldVisuals() : StyledAbilityVisuals(Element.Fire, "shield")
{
    protected override IEnumerator Show()
    {
        yield return Draw([.. GetEffectRefreshingTiles(EffectType.Fire), .. GetRemainingArmorChangingUnits()]);
        yield return Bless();
    }
}

/// <summary>All ice around becomes strength.</summary>
public sealed class IceAssemblyVisuals() : StyledAbilityVisuals(Element.Cold, "crystal")
{
    protected override IEnumerator Show()
    {
        yield return Draw(GetEffectRefreshingTiles(EffectType.Ice));
        yield return Bless();
    }
}

/// <summary>Those of the dark take heart at it, all others despair.</summary>
public sealed class HornOfDespairVisuals() : StyledAbilityVisuals(Element.Psychic, "horn")
{
    protected override IEnumerator Show() => Resound();
}

[Shows(ActiveAbilityType.Repair, ActiveAbilityType.BattleTinkererRepair)]
public sealed class RepairVisuals() : StyledAbilityVisuals(Element.Energy, "hammer", Move.Bless);

/// <summary>The wreck is gone, and its pilot stands there in his machine again.</summary>
public sealed class MechRepairVisuals() : StyledAbilityVisuals(Element.Energy, "wrench")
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
public sealed class UnbreakableDutyVisuals() : StyledAbilityVisuals(Element.Steel, "shield")
{
    protected override IEnumerator Show()
    {
        Radiate([.. GetConcerned().Select(other => other.Element).OfType<UnitView>().Where(unit => unit != Caster)]);
        return Bless();
    }
}

public sealed class WarHowlVisuals() : StyledAbilityVisuals(Element.Fire, "horn", Move.Bless);
public sealed class WarConstructVisuals() : StyledAbilityVisuals(Element.Steel, "gear");
public sealed class SorcerousFacadeVisuals() : StyledAbilityVisuals(Element.Psychic, "mask", Move.Bless);

/// <summary>They look at their master once more.</summary>
public sealed class KillCommandVisuals() : StyledAbilityVisuals(Element.Blood, "skull")
{
    protected override string SoundName => "command";
    protected override IEnumerator Show()
    {
        yield return TurnHere(GetRemainingEffectReceivesFor(EffectType.KillCommand_ExtraDmg));
        yield return Bless();
    }
}


/// <summary>The same light heals some and burns others.</summary>
public sealed class MassHealVisuals() : FlashingVisuals(Element.Holy, "sun")
{
    protected override IEnumerator Show()
    {
        yield return Smite();
        yield return Bless();
    }
}

[Shows(ActiveAbilityType.Heal)]
public sealed class NormalHealVisuals() : StyledAbilityVisuals(Element.Nature, "leaf", Move.Bless);
public sealed class RoyalFanfareVisuals() : StyledAbilityVisuals(Element.Holy, "horn", Move.Bless);

public sealed class RejuvenationVisuals() : StyledAbilityVisuals(Element.Nature, "chalice", Move.Bless)
{
    protected override string SoundName => "heal";

    /// <summary>The light of the ability tells it, so that the unit shows no healing of its own.</summary>
    protected override void Heal(IMessage message)
    {
        if (Views.GetActor(message.EntityId) is { } healed) healed.ExecuteWithoutHealEffect(() => base.Heal(message));
        else base.Heal(message);
    }
}
