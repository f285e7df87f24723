/*
 * Looks units up by id in a configuration where lineup, summons, NPCs and guild bosses have tables
 * of their own. The level after the colon is cut off, and the traits of the faction come before
 * those of the unit. The id "hero" is in the lineup and among the summons, and the lineup has to
 * win.
 */
using KalnBattle;

namespace KalnMeta.Tests;

public class UnitConfigUtilTests
{
    private readonly Dictionary<string, GuildBossUnitsGlobalConfig> _bossSets = new() { ["last"] = new() { ["guard"] = new() }, ["now"] = new() { ["boss"] = new() { traits = [UnitTrait.Hero] } } };
    private readonly UnitsConfigDto _config = new()
    {
        lineup = new()
        {
            ["hero"] = new() { FactionId = "unknown", traits = [UnitTrait.Hero], stats = new() { ProgressionIndex = 1 } },
            ["machine"] = new() { FactionId = "f", traits = [UnitTrait.MachineOfWar], stats = new() },
        },
        summons = new() { ["hero"] = new(), ["wolf"] = new() { FactionId = "f" } },
        npc = new() { ["thief"] = new() { FactionId = "f" } },
        factions = new() { ["f"] = new() { traits = [UnitTrait.Chaos] } },
        heroProgressionSteps = [new(), new() { rarity = UnitRarity.Rare }],
        heroProgressionStepsMoW = [new() { rarity = UnitRarity.Epic }],
    };

    [Theory]
    [InlineData("hero:3", "Hero", UnitRarity.Rare)]
    [InlineData("machine", "Chaos MachineOfWar", UnitRarity.Epic)]
    [InlineData("wolf", "Chaos", UnitRarity.Common)]
    [InlineData("thief:2", "Chaos NPC", UnitRarity.Common)]
    [InlineData("boss:4", "Hero", UnitRarity.Common)]
    [InlineData("guard:4", null, UnitRarity.Common)]
    public void AUnitIsFoundWhereverItIsConfigured(string id, string? traits, UnitRarity rarity)
    {
        // A hero's rarity comes from the step he starts at, index 1 here, and a machine's from the
        // separate machine steps; the others are Common. GetBaseRarity is given the bare id.
        var properties = UnitConfigUtil.GetPropertiesForUnit(_config, () => _bossSets["now"], _bossSets, id);
        Assert.Equal((traits, rarity), (properties?.Traits is { } known ? string.Join(" ", known) : null, UnitConfigUtil.GetBaseRarity(_config, id.Split(':')[0])));
    }

    /// <summary>
    /// "guard" is only in the set "last", so it is found only if all sets are searched.
    /// </summary>
    [Fact]
    public void UnitsOfABossWhoIsGoneAreStillEnemies() => Assert.Equal(
        (true, false), (UnitConfigUtil.IsNpcConfig(_config, _bossSets, "guard:4"), UnitConfigUtil.IsNpcConfig(_config, _bossSets, "hero")));
}
