using Art;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace Kaln.Shipped.Tests;

/// <summary>What must hold of any content.</summary>
public sealed class ContentTests
{
    private static IEnumerable<string> Check(string folder)
    {
        var content = WrittenContent.Load(folder);
        ContentCheck.Run(content);
        ContentCheck.FindTextsWithoutUnits(content);
        ContentCommand.CheckLooks(content);
        return content.Files.Findings.Select(finding => finding.ToString());
    }

    [Fact]
    public void TheShippedContentIsSound() => Assert.Empty(Check(Folders.Content));

    [Fact]
    public void TextsThatARenamedUnitLeftBehindAreNamed()
    {
        var content = WrittenContent.Load(Folders.Content);
        content.Files.Texts["Units/sarmaAlmorik_Quote"] = "Who am I?";
        ContentCheck.FindTextsWithoutUnits(content);
        Assert.EndsWith("['Units/sarmaAlmorik_Quote']: there is no such unit", Assert.Single(content.Files.Findings).ToString());
    }

    [Fact]
    public void EveryTextIsTranslated() => Assert.Empty(ContentCommand.FindUntranslated());

    [Fact]
    public void EveryUnitAbilityTraitAndEffectIsMetInSomeBattle()
    {
        ContentReach reach = new(WrittenContent.Load(Folders.Content));
        Assert.Empty(reach.UnusedUnits);
        Assert.Empty(reach.UnusedActives);
        Assert.Empty(reach.UnusedPassives);
        Assert.Empty(reach.UnusedTraits);
        Assert.Empty(reach.UnusedEffects);
    }

    /// <summary>Nobody believes a word that the numbers beside it deny, or that the battle does: against somewhat stronger enemies hardly anybody loses more than one hero.</summary>
    [Fact]
    public void ABattleIsCalledHardOnceTheEnemiesAreClearlyStronger()
    {
        var content = GameContent.Load(Folders.Content);
        var units = ContentBattles.CreateUnitProgression(content, new UnitProgressionData());
        Assert.Equal((1, 1, 2), (units.GetDifficultyIndexForPower(1000, 1000), units.GetDifficultyIndexForPower(1200, 1000), units.GetDifficultyIndexForPower(1300, 1000)));
        Assert.All(new ContentBattles(content).Campaign, battle => Assert.Equal(100, battle.difficultyMultiplier));
    }

    /// <summary>The forge makes a rarer item, at its first level, out of one at its last.</summary>
    [Fact]
    public void NoItemComesWeakerOutOfTheForge()
    {
        var items = GameContent.Load(Folders.Content).Config.items.Values;
        Assert.All(items.Where(item => item.rarity != ItemRarity.Legendary), item => Assert.Contains(
            items, other => other.itemType == item.itemType && other.rarity == item.rarity + 1
                && item.levels[^1].stats.All(stat => other.levels[0].stats.GetValueOrDefault(stat.Key) >= stat.Value)));
        // Which one it will be, nobody knows before, and each level costs gold and dust.
        Assert.All(items, item => Assert.All(items.Where(other => other.itemType == item.itemType && other.rarity == item.rarity + 1), other => AssertMore(item.levels[^1], other.levels[0])));
        Assert.All(items, item => Assert.All(item.levels.Zip(item.levels.Skip(1)), step => AssertMore(step.First, step.Second)));

        static void AssertMore(ItemLevelConfigDto before, ItemLevelConfigDto after) => Assert.Contains(after.stats, stat => stat.Value > before.stats.GetValueOrDefault(stat.Key));
    }

    /// <summary>Else nobody would ever do what the trait says, nor be meant by the week of the thin veil.</summary>
    [Fact]
    public void HeroesWhoAttackMindsFromAfarReachASecondOne()
    {
        var heroes = GameContent.Load(Folders.Content).Config.units.lineup.Values
            .Where(hero => hero.weapons.Exists(weapon => weapon is { DamageProfile: DamageProfileType.Psychic, Range: > 1 })).ToArray();
        Assert.NotEmpty(heroes);
        Assert.All(heroes, hero => Assert.Contains(UnitTrait.Thessik, hero.traits));
    }

    [Fact]
    public void NewcomersWinTheFirstBattles()
    {
        var source = new ContentBattleSource();
        // A seed stands for the battle after it.
        for (var seed = 0; seed < 6; seed++) Assert.Contains(" player ", HeadlessBattle.Play(source, seed, verify: false).ToString());
    }

    /// <summary>Before a battle players are told how many heroes it takes, and how strong those are.</summary>
    [Fact]
    public void BattlesNameAllPlacesOfTheirBoards()
    {
        var content = GameContent.Load(Folders.Content);
        ContentBattles battles = new(content);
        var most = content.Config.globalValues.maxUnitsPossibleForBattle;
        Assert.All(Enumerable.Range(1, battles.Campaign.Count), number =>
        {
            var battle = battles.CreateCampaignBattle(number, battles.GetExpectedHeroes(number).Heroes.Take(1));
            var places = battle.Board.SpawnPointSets[battle.SpawnPointSetIndex].GroupForPlayer(TeamId.Team1_Default, TeamPlayerIndex.Player1)!.SpawnPoints.Count;
            Assert.Equal(Math.Min(places, most), Math.Min(battles.Campaign[number - 1].spawnpoints, most));
        });
    }

    /// <summary>A guild has to take many times their health from them: a share of it, as by fire, would outweigh all blows.</summary>
    [Fact]
    public void TheGroundTakesNothingFromBosses()
    {
        var content = GameContent.Load(Folders.Content);
        Assert.All(
            content.Global.guildBoss.guildBossSeasonDataConfigsGDTO!.Values.SelectMany(season => season.tiers!).SelectMany(tier => tier.sets!).SelectMany(set => set.encounters!),
            encounter => Assert.Contains(UnitTrait.Immune, content.Config.units.npc[UnitNamingConventions.GetUnitIdWithoutLevel(encounter.unitId)].traits!));
    }
}
