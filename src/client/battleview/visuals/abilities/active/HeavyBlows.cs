using System.Collections;
using Art;
using KalnBattle;

namespace KalnClient;

// What strikes from near

/// <summary>His shade strikes all of them.</summary>
public sealed class ExecutionerVisuals() : StyledAbilityVisuals(Element.Steel, "axe")
{
    protected override IEnumerator Show() => Haunt(Blow(Gesture.Fall));
}

/// <summary>Thrown, and heavy where it lands.</summary>
public sealed class GrudgemaulVisuals() : StyledAbilityVisuals(Element.Steel, "hammer")
{
    protected override IEnumerator Show()
    {
        if (HitTargets.Count > 0) yield return Throw(PlaceOf(HitTargets[0]));
        yield return Blow(Gesture.Lie);
    }
}

/// <summary>The ground freezes all at once under the blow.</summary>
public sealed class GreatFrostAxeVisuals() : StyledAbilityVisuals(Element.Cold, "axe")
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

/// <summary>Around himself, further than his arms are long.</summary>
public sealed class GauntletsOfSarmaneVisuals() : SwingingVisuals(Element.Plasma, "fist");

public sealed class HammerOfWrathVisuals() : StyledAbilityVisuals(Element.Holy, "hammer")
{
    protected override bool RunsFirst => true;
    protected override IEnumerator Show() => Leap();
}

/// <summary>A trumpet tells that the end has come, and death falls from the sky.</summary>
public sealed class HeraldOfTheApocalypseVisuals() : StyledAbilityVisuals(Element.Fire, "skull")
{
    protected override string SoundName => "horn";

    protected override IEnumerator Show()
    {
        ShowAt(Caster, "ring", 2);
        return Blow(Gesture.Fall);
    }
}

/// <summary>Two blades cross: from now on they have only each other.</summary>
public sealed class HolyDuelVisuals() : StyledAbilityVisuals(Element.Holy, "sword")
{
    protected override IEnumerator Show() => Blow(Gesture.Close);
}

/// <summary>Nobody sees her while her shades strike, and then she stands somewhere else.</summary>
public sealed class KissOfDeathVisuals() : StyledAbilityVisuals(Element.Blood, "lips")
{
    protected override IEnumerator Show() => Vanish(HauntEach(Thing));
}

/// <summary>The blade flies from one to the next, and back into the hand.</summary>
public sealed class SilentDeathVisuals() : StyledAbilityVisuals(Element.Psychic, "dagger")
{
    protected override IEnumerator Show() => Ricochet(returns: true);
}

/// <summary>The victim is rammed, and then thrown onto whoever stands behind it.</summary>
public sealed class LivingBatteringRamVisuals() : StyledAbilityVisuals(Element.Steel, "fist")
{
    protected override IEnumerator Show()
    {
        yield return Blow(within: RootGroup.GetGroupMessage(GroupType.Ability_CustomGroup));
        yield return Toss();
    }
}

/// <summary>The saw spares nobody, not even its owner.</summary>
public sealed class SkarvelVrazzVisuals() : StyledAbilityVisuals(Element.Blood, "chainsaw")
{
    protected override IEnumerator Show()
    {
        yield return Suffer();
        yield return Blow();
    }
}

public sealed class ReapingScytheVisuals() : StyledAbilityVisuals(Element.Toxic, "scythe")
{
    private const float ArcDuration = 0.3f;
    protected override IEnumerator Show() => Reap(ArcDuration);
}

public sealed class ReapingTalonsVisuals() : StyledAbilityVisuals(Element.Steel, "claw", Move.Sweep);

/// <summary>Three strikes with three weapons.</summary>
public sealed class SlayMaimSearVisuals : StyledAbilityVisuals
{
    private static readonly string[] _weapons = ["axe", "saw", "flame"];
    private int _strike;

    protected override Element? Own => Element.Fire;
    protected override string Thing => _weapons[_strike];

    protected override IEnumerator Show()
    {
        // Each is an attack of its own: whoever falls leaves the next weapon to somebody else.
        var strikes = HitTargets.GroupBy(target => target.Parent).Select(strike => strike.ToArray()).Take(_weapons.Length).ToArray();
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
public sealed class PoundThemToDustVisuals() : StyledAbilityVisuals(Element.Fire, "hammer")
{
    protected override IEnumerator Show()
    {
        if (RootGroup.GetGroupMessage(group => group.Type == GroupType.Ability_Power && group.EntityId == RootGroup.EntityId) is { } attack)
            yield return Utils.Flow.Execute.ExecuteAndWaitForMessages(attack);
        yield return Aim();
    }
}
