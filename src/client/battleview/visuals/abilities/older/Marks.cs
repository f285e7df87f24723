/*
 * Plays the shows of abilities that take hold of enemies or announce a strike still to come. The
 * classes take one of two roads: Curse() for challenges and holds, Aim() for marks. Element and
 * figure are then all that tells one show from another on the same road. SolarAtomizerVisuals is
 * the one with two steps, as it gathers power before it aims.
 */
#nullable disable annotations // anyone who takes part may be missing
using System.Collections;
using Art;
using KalnBattle;

namespace KalnClient;

// What takes hold of enemies, and what marks them for later

public sealed class DuelVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Steel;
    protected override string Thing => "sword";
    /// <summary>
    /// A sword, yet no Blow(): the duel is declared here, not fought.
    /// </summary>
    protected override IEnumerator Show() => Curse();
}

public sealed class EnemyOfTheCrownVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Blood;
    protected override string Thing => "crown";
    protected override IEnumerator Show() => Curse();
}

public sealed class TauntVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Fire;
    protected override string Thing => "shield";
    protected override IEnumerator Show() => Curse();
}

public sealed class TargetingProtocolsVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Energy;
    /// <summary>
    /// This dart only marks. RapidShotVisuals has the same figure but sends it through Salvo().
    /// </summary>
    protected override string Thing => "dart";
    protected override IEnumerator Show() => Aim();
}

public sealed class TheLanternVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Holy;
    protected override string Thing => "lantern";
    protected override IEnumerator Show() => Aim();
}

public sealed class TheWailingDoomStrikesVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Blood;
    protected override string Thing => "spike";
    protected override IEnumerator Show() => Aim();
}

public sealed class TheWailingDoomSweepsVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Blood;
    /// <summary>
    /// The figure is the one difference from TheWailingDoomStrikesVisuals, which shows a spike.
    /// Keep the two unlike, or a coming sweep looks like a coming strike.
    /// </summary>
    protected override string Thing => "scythe";
    protected override IEnumerator Show() => Aim();
}

public sealed class TheWrathOfUlveshUnleashedVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Fire;
    protected override string Thing => "flame";
    protected override IEnumerator Show() => Aim();
}

public sealed class ValkyrieStrikeVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Steel;
    protected override string Thing => "rocket";
    protected override IEnumerator Show() => Aim();
}

public sealed class ZavrithsFirestormVisuals : StyledAbilityVisuals
{
    /// <summary>
    /// TheWrathOfUlveshUnleashedVisuals aims with the same flame, so Psychic against Fire must keep
    /// them apart.
    /// </summary>
    protected override Element? Own => Element.Psychic;
    protected override string Thing => "flame";
    protected override IEnumerator Show() => Aim();
}

/// <summary>Takes the wrath of all machines, and will let it go at once.</summary>
public sealed class SolarAtomizerVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Fire;
    protected override string Thing => "sun";

    protected override IEnumerator Show()
    {
        // The units are asked for when the show starts, before anything is aimed, and their wrath
        // must be in before it can be let go. Aim() follows even if no unit is found.
        yield return Draw(GetEffectRefreshingUnits(EffectType.MachineVengeance));
        yield return Aim();
    }
}

public sealed class GlimbrassCageVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Holy;
    protected override string Thing => "cage";
    /// <summary>
    /// A cage holds its victim now, so it goes with the duel and the taunt and not with the marks.
    /// </summary>
    protected override IEnumerator Show() => Curse();
}
