using System.Collections;
using Art;
using KalnBattle;

namespace KalnClient;

// What strikes from near

/// <summary>His shade strikes all of them.</summary>
[Shows(ActiveAbilityType.Executioner)]
public sealed class ExecutionerVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show() => Haunt(Blow(Gesture.Fall));
}

/// <summary>Thrown, and heavy where it lands.</summary>
[Shows(ActiveAbilityType.Grudgemaul)]
public sealed class GrudgemaulVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        if (HitTargets.Count > 0) yield return Throw(PlaceOf(HitTargets[0]));
        yield return Blow(Gesture.Lie);
    }
}

/// <summary>The ground freezes all at once under the blow.</summary>
[Shows(ActiveAbilityType.GreatFrostAxe)]
public sealed class GreatFrostAxeVisuals : StyledAbilityVisuals
{
    private const float IceTileDelay = 0.1f;

    protected override IEnumerator Show()
    {
        yield return Blow(Gesture.Fall);
        yield return Utils.Flow.Wait.WaitForSeconds(IceTileDelay);
        foreach (var tile in GetEffectRefreshingTiles(EffectType.Ice)) ShowAt(tile, "dust", 0.8f);
        Utils.Flow.Execute.ExecuteEffectRefreshMessages(EffectType.Ice);
    }
}

[Shows(ActiveAbilityType.HammerOfWrath)]
public sealed class HammerOfWrathVisuals : StyledAbilityVisuals
{
    protected override bool RunsFirst => true;
    protected override IEnumerator Show() => Leap();
}

/// <summary>A trumpet tells that the end has come, and death falls from the sky.</summary>
[Shows(ActiveAbilityType.HeraldOfTheApocalypse)]
public sealed class HeraldOfTheApocalypseVisuals : StyledAbilityVisuals
{
    protected override string SoundName => "horn";

    protected override IEnumerator Show()
    {
        ShowAt(Caster, "ring", 2);
        return Blow(Gesture.Fall);
    }
}

/// <summary>Two blades cross: from now on they have only each other.</summary>
[Shows(ActiveAbilityType.HolyDuel)]
public sealed class HolyDuelVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show() => Blow(Gesture.Close);
}

/// <summary>Nobody sees her while her shades strike, and then she stands somewhere else.</summary>
[Shows(ActiveAbilityType.KissOfDeath)]
public sealed class KissOfDeathVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show() => Vanish(HauntEach(Thing));
}

/// <summary>The blade flies from one to the next, and back into the hand.</summary>
[Shows(ActiveAbilityType.SilentDeath)]
public sealed class SilentDeathVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show() => Ricochet(returns: true);
}

/// <summary>The victim is rammed, and then thrown onto whoever stands behind it.</summary>
[Shows(ActiveAbilityType.LivingBatteringRam)]
public sealed class LivingBatteringRamVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        yield return Blow(within: RootGroup.GetGroupMessage(GroupType.Ability_CustomGroup));
        yield return Toss();
    }
}

/// <summary>The saw spares nobody, not even its owner.</summary>
[Shows(ActiveAbilityType.SkarvelVrazz)]
public sealed class SkarvelVrazzVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        yield return Suffer();
        yield return Blow();
    }
}

[Shows(ActiveAbilityType.ReapingScythe)]
public sealed class ReapingScytheVisuals : StyledAbilityVisuals
{
    private const float ArcDuration = 0.3f;
    protected override IEnumerator Show() => Reap(ArcDuration);
}

[Shows(ActiveAbilityType.ReapingTalons)]
public sealed class ReapingTalonsVisuals() : StyledAbilityVisuals(Move.Sweep);

/// <summary>Three strikes with three weapons.</summary>
[Shows(ActiveAbilityType.SlayMaimSear)]
public sealed class SlayMaimSearVisuals : StyledAbilityVisuals
{
    private int _strike;

    private IReadOnlyList<string> Further => Looks.Of(Name).Next;
    protected override string Thing => _strike > 0 ? Further[_strike - 1] : base.Thing;

    protected override IEnumerator Show()
    {
        // Each is an attack of its own: whoever falls leaves the next weapon to somebody else.
        var strikes = HitTargets.GroupBy(target => target.Parent).Select(strike => strike.ToArray()).Take(1 + Further.Count).ToArray();
        for (_strike = 0; _strike < strikes.Length; _strike++)
        {
            yield return Utils.Flow.Wait.WaitForSeconds(ShowStroke(PlaceOf(strikes[_strike][0]), _strike == 2 ? Gesture.Fall : null));
            Crash(PlaceOf(strikes[_strike][0]), 0.7f);
            foreach (var target in strikes[_strike]) Strike(target, "slash");
        }
        _strike = 0;
    }
}

/// <summary>A strike, and the ground around will follow.</summary>
[Shows(ActiveAbilityType.PoundThemToDust)]
public sealed class PoundThemToDustVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        if (RootGroup.GetGroupMessage(group => group.Type == GroupType.Ability_Power && group.EntityId == RootGroup.EntityId) is { } attack)
            yield return Utils.Flow.Execute.ExecuteAndWaitForMessages(attack);
        yield return Aim();
    }
}

/// <summary>Around himself, further than his arms are long.</summary>
[Shows(ActiveAbilityType.GauntletsOfSarmane)]
public sealed class GauntletsOfSarmaneVisuals : SwingingVisuals;
