using System.Collections;
using Art;
using KalnBattle;

namespace KalnClient;

// Blows and shots that answer what others do

/// <summary>What the attacker sent at somebody else flies to the caster.</summary>
public sealed class DrawFireVisuals() : DivertingVisuals(Element.Steel, "shield")
{
    protected override IEnumerator Show()
    {
        if (GetStepMessage(StepType.TransferDamage) is { } transfer && Utils.Stream.Info.GetUnit(transfer, TagKey.Caster_Id) is { IsDisposed: false } attacker && !Caster!.IsNullOrDisposed())
            Shine(StyledVisualsExtensions.MiddleOf(attacker), Caster, 1.2f);
        return Blow(Gesture.Lie);
    }
}
public sealed class IntegratedCircuitsVisuals() : DivertingVisuals(Element.Energy, "gear");
public sealed class LifewardsVisuals() : DivertingVisuals(Element.Energy, "shield");
public sealed class SynapticBacklashVisuals() : DivertingVisuals(Element.Psychic, "tendril");
public sealed class TheWrathfulDead_OverkillVisuals() : DivertingVisuals(Element.Fire, "skull");

/// <summary>What its victim did not need to die of.</summary>
[Shows(EffectType.HazeOfCorruption_DamageTransfer)]
public sealed class HazeOfCorruptionDamageVisuals() : DivertingVisuals(Element.Toxic, "skull")
{
    /// <summary>Whose haze it is has been told already.</summary>
    protected override string Sign => "";
}

public sealed class MartialSuperiorityVisuals() : ExtraAttackVisuals(Element.Steel, "sword");
public sealed class OptimizedGaitVisuals() : ExtraAttackVisuals(Element.Energy, "gear");

/// <summary>Nobody commands it any more: it goes for its own.</summary>
public sealed class TheBetrayerVisuals() : ExtraAttackVisuals(Element.Blood, "mask")
{
    protected override bool IsAlwaysSeen => GetStepMessage(StepType.ChangePosition) != null;

    protected override IEnumerator Show()
    {
        yield return Run();
        yield return base.Show();
    }
}

public sealed class ChampionOfTheFeastVisuals() : AnsweringVisuals(Element.Blood, "jaw")
{
    protected override IEnumerator Show() => Blow();
}

[Shows(EffectType.GrimRetribution_CounterAttack)]
public sealed class GrimRetributionVisuals() : AnsweringVisuals(Element.Holy, "dart")
{
    protected override IEnumerator Show() => Salvo(0.12f);
}

/// <summary>One heavy blow at somebody big, or a sweep through all who are near.</summary>
public sealed class LegacyOfCombatVisuals() : AnsweringVisuals(Element.Holy, "sword")
{
    private const float ArcTime = 0.4f;
    protected override IEnumerator Show() => HitTargets.DistinctBy(target => target.EntityId).Count() > 1 ? Sweep(ArcTime) : Blow(Gesture.Fall);
}

public sealed class LightImUpVisuals() : AnsweringVisuals(Element.Fire, "dart")
{
    protected override IEnumerator Show() => Salvo(0.12f);
}

public sealed class SavageKillerVisuals() : AnsweringVisuals(Element.Blood, "axe")
{
    protected override IEnumerator Show() => Blow();
}

[Shows(EffectType.TanglithNet_CounterAttack)]
public sealed class TanglithNetVisuals() : AnsweringVisuals(Element.Nature, "web")
{
    protected override IEnumerator Show() => Blow(Gesture.Fall);
}

public sealed class VisionsOfHeresyVisuals() : AnsweringVisuals(Element.Psychic, "dart")
{
    protected override IEnumerator Show() => Salvo(0.2f);
}

public sealed class DestroyerHiveVisuals() : StyledPassiveVisuals(Element.Energy, "bug")
{
    protected override IEnumerator Show() => Spread();
}

/// <summary>What the guns suffer who have pinned each other down: nobody fires.</summary>
public sealed class FieldsOfFireVisuals() : StyledPassiveVisuals(Element.Steel, "chain")
{
    protected override string Sign => Thing;
}

public sealed class FuryOfTheAncientsVisuals() : HauntingVisuals(Element.Fire, "sword");

public sealed class GazeOfOstrevanVisuals() : StyledPassiveVisuals(Element.Psychic, "")
{
    protected override IEnumerator Show() => Curse();
}

public sealed class HeavyCoilPistolVisuals() : StyledPassiveVisuals(Element.Plasma, "shell")
{
    protected override IEnumerator Show() => Salvo(0.1f);
}

public sealed class LivingLightningVisuals() : StyledPassiveVisuals(Element.Energy, "bolt")
{
    protected override IEnumerator Show() => Smite();
}

/// <summary>Ice shoots up where its blow fell.</summary>
public sealed class LordOfTempestsVisuals() : StyledPassiveVisuals(Element.Cold, "crystal")
{
    protected override IEnumerator Show()
    {
        foreach (var (place, how, _) in GetConcerned())
            if (how == Concern.Ground) ShowThing(place, Gesture.Spring, 0.8f);
        yield return Lay("burst");
    }
}

public sealed class MassiveReapingTalonsVisuals() : StyledPassiveVisuals(Element.Toxic, "claw")
{
    protected override IEnumerator Show() => Sweep();
}

public sealed class RighteousRepugnanceVisuals() : StyledPassiveVisuals(Element.Toxic, "flail")
{
    protected override IEnumerator Show() => Sweep();
}

/// <summary>It strikes out of its own shadow.</summary>
public sealed class PhantasmVisuals() : StyledPassiveVisuals(Element.Psychic, "star")
{
    protected override IEnumerator Show()
    {
        yield return Teleport();
        yield return Smite();
    }
}

public sealed class PhantyxVisuals() : StyledPassiveVisuals(Element.Plasma, "spear")
{
    protected override IEnumerator Show() => Blow(Gesture.Fall);
}

public sealed class PrehensilePincerTailVisuals() : StyledPassiveVisuals(Element.Toxic, "tail")
{
    protected override IEnumerator Show() => Blow();
}

public sealed class ShrapnelVisuals() : FlyingOnVisuals(Element.Steel, "shard");

/// <summary>It bites, and what it has bitten off comes to it.</summary>
public sealed class SoulHungerVisuals() : StyledPassiveVisuals(Element.Psychic, "jaw")
{
    protected override IEnumerator Show()
    {
        IBoardElementView[] bitten = [.. HitTargets.Select(PlaceOf).Distinct()!];
        yield return Blow();
        yield return Draw(bitten);
    }
}

public sealed class ThessikExtraAttackVisuals() : StyledPassiveVisuals(Element.Psychic, "tendril")
{
    protected override IEnumerator Show() => Blow();
}

/// <summary>Riders pass over each victim in turn, but not over the host, who pays for them.</summary>
public sealed class TheWildHostVisuals() : StyledPassiveVisuals(Element.Nature, "wings")
{
    protected override IEnumerator Show() => HitTargets.TrueForAll(target => target.EntityId == RootGroup.EntityId) ? base.Show() : Flyby();
}

/// <summary>Burnt or poisoned by the ground.</summary>
public sealed class OnFireDamageAbilityVisuals() : StyledPassiveVisuals(Element.Fire, "");
public sealed class OnToxicDamageAbilityVisuals() : StyledPassiveVisuals(Element.Toxic, "");
