/*
 * Checks that an ability's text finds its numbers under the names that texts use for them, by
 * setting the parameters on a label and reading them back one by one. Later calls work on the same
 * label, so each step also shows what the one before has left.
 */
using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient.Tests;

public sealed class AbilityTextTests : IDisposable
{
    private readonly World _world = new(new(540, 960));

    public AbilityTextTests() => ContentTexts.Start(Path.GetDirectoryName(ContentFolder.Of("game"))!);

    public void Dispose() => _world.Dispose();

    /// <summary>Newer content may have an ability without numbers for a level: all else is told then.</summary>
    [Fact]
    public void TextsFindNumbersByAllTheirNames()
    {
        var label = new SceneObject("Text", typeof(RectTransform)).Add<TextLabel>().SceneObject.Add<Localize>();
        AbilityConfiguration numbers = new()
        {
            Variables = { [AbilityVariableType.minDmg] = [], [AbilityVariableType.dmgReductionPct] = ["10"], [AbilityVariableType.hpPct] = ["1,2"] }, Constants = { [AbilityConstantType.chance] = "7" },
        };
        PossibleReward gold = new() { Reward = Reward.ForResource(ResourceType.gold, 1), MinAmount = 5, MaxAmount = 20 };
        KalnLocalization.SetAbilityParameters(label, "Blow", new(new AbilityState(1), numbers, [gold]));
        // An empty list of values gives null instead of an error. "1,2" is split, so hpPct[0] is 1
        // and hpPct[1] is 2 while hpPct alone has no value. A reward adds its limits under the
        // name of its resource.
        Assert.Equal([null, "10", "10", "10", null, "1", "2", "7", "5", "20"], Read("minDmg", "dmgReductionPct", "damageReductionPct", "dmgReductionPercent", "hpPct", "hpPct[0]", "hpPct[1]", "chance", "goldMin", "goldMax"));
        KalnLocalization.SetAbilityParameters(label, "Blow", new(new AbilityState(1), numbers, [gold]), variableValueOverride: "?");
        // Real-time data replaces the chance and nothing else: the overridden variables stay "?"
        // and the gold keeps its 5.
        KalnLocalization.SetAbilityRealtimeDataParameters(label, new() { [new(AbilityConstantType.chance)] = 8 });
        Assert.Equal(["?", "?", "8", "5"], Read("dmgReductionPct", "hpPct[1]", "chance", "goldMin"));

        IEnumerable<string?> Read(params string[] names) => names.Select(label.Get<TermParameters>()!.Get);
    }
}
