/*
 * Checks that the numbers in the ground descriptions match what a battle does. Each test takes a
 * number out of a text with Number and Share, then has Lose play a short scripted battle with the
 * ground and another without it, and compares the health that A lost. Compare turns two such runs
 * into a percentage of open ground. Content and texts are loaded once and shared, while each call
 * of Lose builds its own battle from the same seed, so that two results can be set against each
 * other.
 */
using System.Globalization;
using System.Text.RegularExpressions;
using KalnBattle;
using KalnCore;
using KalnMeta;
using Match = System.Text.RegularExpressions.Match;

namespace Kaln.Shipped.Tests;

/// <summary>What players read about the ground is what the battle makes of it.</summary>
public class GroundTests
{
    private const int Health = 1000;
    /// <summary>
    /// Column and row are one digit each, because Lose takes them apart by position. Any place
    /// other than Near makes Lose give the attacker range=4.
    /// </summary>
    private const string From = "3/4", Near = "4/4", Far = "6/5";

    private static readonly GameContent _content = GameContent.Load(Folders.Content);
    private static readonly TestBattleContent _battles = new(_content);
    private static readonly Newtonsoft.Json.Linq.JObject _texts = ContentFiles.Read(Folders.Content).Texts;

    [Theory]
    [InlineData("Shrub", true, true), InlineData("DryBush", false, true), InlineData("Swamp", true, true), InlineData("Trench", true, true), InlineData("SpiderWeb", true, true)]
    public void CoverAndDangerAreAsLargeAsTheirWordsSay(string ground, bool inMelee, bool fromAfar)
    {
        var words = Number(ground, @"(\d+)% (more|less) damage");
        var expected = words.Groups[2].Value == "more" ? 100 + Share(words) : 100 - Share(words);
        Assert.Equal((inMelee ? expected : 100, fromAfar ? expected : 100), (Compare(ground, Near), Compare(ground, Far)));
    }

    [Fact]
    public void HillsStrengthenBlowsDownwards() =>
        Assert.Equal(100 + Share(Number("Hill", @"(\d+)% more damage to those below")), 100 * Lose("u hits A", Near, $"Hill {From}") / Lose("u hits A", Near));

    /// <summary>Those that are as strong in everybody's hands are not made stronger by a hill either.</summary>
    [Theory, InlineData(ActiveAbilityType.HellfireShells, true), InlineData(ActiveAbilityType.HarbingerOfDestruction, false)]
    public void SomeAbilitiesGainNothingFromAHill(ActiveAbilityType ability, bool gains)
    {
        Number("Hill", "Some abilities gain nothing");
        Assert.Equal(gains, Lose("A", Near, $"Hill {From}", ability.ToString()) > Lose("A", Near, null, ability.ToString()));
    }

    [Fact]
    public void LightCoverTakesHitsFromShotsOnly()
    {
        var fewer = Share(Number("LightCover", @"(\d+) hit less from shots"));
        // Shots lose whole hits out of the attacker's four: a text saying 1 hit less gives 100 * 3
        // / 4 = 75, while melee stays at 100.
        Assert.Equal((100, 100 * (4 - fewer) / 4), (Compare("LightCover", Near), Compare("LightCover", Far)));
    }

    [Theory, InlineData("Fire", "loses", 0), InlineData("Fire", "loses", 30), InlineData("Vines", "loses", 0), InlineData("Vines", "loses", 30), InlineData("FirstAid", "gets", 0)]
    public void WhoeverBeginsATurnThereLosesOrGetsSoMuch(string ground, string what, int armor)
    {
        var share = Share(Number(ground, $@"begins a turn here {what} (\d+)% of (?:the|its full) health"));
        if (armor > 0) Number(ground, "armour");
        // Both runs set A to 500, so the subtraction leaves only what the ground did, and healing
        // has room to show as a negative loss.
        var lost = Lose($"A=500, A FixedArmor={armor}, end", Near, $"{ground} {Near}") - Lose("A=500, end", Near);
        // Armour is added back before the share is taken of full health, not of the 500 left: with
        // armour 30 and a loss of 70, (70 + 30) * 100 / 1000 gives 10.
        Assert.Equal(what == "gets" ? -share : share, (lost + armor) * 100 / Health);
    }

    /// <summary>In percent of what an attack does on open ground.</summary>
    private static int Compare(string ground, string at) => (int)Math.Round(100.0 * Lose("u hits A", at, $"{ground} {at}") / Lose("u hits A", at));

    /// <summary>What A loses.</summary>
    private static int Lose(string steps, string at, string? ground = null, string ability = "-")
    {
        var (name, place) = ground?.Split(' ') is [var first, var second] ? (first, second) : ("", "");
        // A name that is both a tile and an effect counts as a tile. Tiles belong to the setup
        // before the bar, effects are the first step after it.
        var isEffect = Enum.TryParse<EffectType>(name, out _) && !_content.Tiles.Any(tile => tile.Id == name);
        AbilityRow row = new($"{ability}: u {From} {(at == Near ? "" : "range=4 ")}hits=4 Attack=100, A {at}{(isEffect || name == "" ? "" : $", {name} {place}")} | {(isEffect ? $"{name} {place}, " : "")}{steps} =>",
            _battles.FindOwner);
        // The tile must be raised before CreateBattle, which builds the battle from this board.
        if (name == "Hill") row.Test.Board!.Tiles[int.Parse(place[..1])].Tile[int.Parse(place[2..])].Elevation = 1;
        var configuration = row.CreateBattle(_battles);
        KalnRunner runner = new(configuration, recordBattleQuerySimulationRequests: false);
        runner.Initialize(configuration, AbilityRow.Seed, null, new() { AddInputInterceptor = false, RecordReplay = false });
        TestBattle battle = new(runner);
        var unit = battle.GetUnitAt(new() { Col = at[0] - '0', Row = at[2] - '0' })!;
        runner.StartMatch();
        foreach (var step in row.Test.Actions) battle.Run(step);
        return Health - unit.GetStat(StatType.Health, StatPart.Current);
    }

    private static Match Number(string ground, string pattern)
    {
        var text = (string)(_texts[$"Tiles/{ground}Description"] ?? _texts[$"Tiles/{ground}_Description"])!;
        var match = Regex.Match(text, pattern);
        Assert.True(match.Success, text);
        return match;
    }

    private static int Share(Match match) => int.Parse(match.Groups[1].Value, CultureInfo.InvariantCulture);
}
