/*
 * Runs control behaviours of the ability language over five units, with inner steps that write to
 * a shared log, while a faked processor adds lines when an attack starts or finishes. Randomness
 * is scripted, so the test fixes the number and order of draws. The tests execute a behaviour or
 * selector and then compare the log, the summed damage or the draws left over.
 */
using KalnCore;

namespace KalnBattle.Tests;

/// <summary>In which order steps run, and on whom. Operations are only written down.</summary>
public class ControlBehaviourTests
{
    private readonly TestMatch _match = new();
    private readonly IEntity[] _units;
    private readonly List<string> _log = [];
    private readonly IOperationProcessor _processor;

    public ControlBehaviourTests()
    {
        _units = [.. Enumerable.Range(0, 5).Select(_ => _match.Unit())];
        _processor = Fake.Of<IOperationProcessor>(out var stub);
        stub.Called = (name, arguments) =>
        {
            if (name is "StartAttack" or "FinishAttack") _log.Add($"{name[..^6].ToLowerInvariant()} {Name((IEntity?)arguments[1])}");
        };
    }

    /// <summary>
    /// A dash marks a missing unit, so a log can show that no active target was set.
    /// </summary>
    private string Name(IEntity? unit) => unit == null ? "-" : ((char)('a' + Array.IndexOf(_units, unit))).ToString();
    private string Log => string.Join(", ", _log);

    private static DSLFactory Language(MatchState state, params object[] draws) => new(state, new ScriptedRandom(draws), null!, null!);

    private TargetsSelector Units(DSLFactory dsl, string names) => dsl.Get([.. names.Select(name => _units[name - 'a'])]);

    /// <summary>
    /// The text is worked out when the step runs, with the entities of that run; a damage of 1
    /// makes totals count the runs.
    /// </summary>
    private Step Write(Func<AbilityEntities, string> text, int damage = 1, bool stop = false) => new(entities =>
    {
        _log.Add(text(entities));
        return new() { TotalDamage = damage, Stop = stop };
    });

    [Theory]
    [InlineData(false, "a a, b b, pick, c c, pick, e e")]
    [InlineData(true, "a a, pick, b b, pick, c c, e e")]
    public void AChainJumpsFromTargetToTarget(bool selectFirst, string expected)
    {
        // The callback offers all five units and the chain leaves out those already hit: draw 0
        // takes c from c, d, e, and draw 1 takes e from d, e. Selecting first moves the pick ahead
        // of the last known target but changes no target.
        var dsl = Language(_match.State, 0, 1);
        var chain = new ChainBehaviourBehaviour(
            dsl, dsl.Two, Units(dsl, "ab"),
            soFar =>
            {
                _log.Add("pick");
                return Units(dsl, "abcde") & Units(dsl, "abcde");
            },
            Write(entities => $"{Name(entities.ActiveTarget)} {Name(entities.ActiveTarget)}"), new() { SelectNextTargetBeforeExecutingTheLast = selectFirst });
        Assert.Equal(4, chain.Execute(default, _processor).TotalDamage);
        Assert.Equal(expected, Log);
    }

    [Fact]
    public void AChainWithoutCandidatesEndsWithoutADraw()
    {
        var dsl = Language(_match.State);
        // Offering just the units already hit leaves no candidate, so the chain ends after a
        // although two jumps are allowed.
        var chain = new ChainBehaviourBehaviour(dsl, dsl.Two, Units(dsl, "a"), soFar => dsl.Get([.. soFar.Select()]), Write(_ => "hit"), new())
        {
            StartChainBehaviour = Write(_ => "begin"),
            StartTargetBehaviour = Write(entities => "to " + Name(entities.Target)),
            FinishTargetBehaviour = Write(entities => "from " + Name(entities.Target)),
            FinishChainBehaviour = Write(_ => "end"),
        };
        chain.Execute(default, _processor);
        Assert.Equal("begin, to a, hit, from a, end", Log);
    }

    [Fact]
    public void StrikesInARowOnOneTargetAreOneAttack()
    {
        var dsl = Language(_match.State);
        var strike = Write(entities => Name(entities.ActiveTarget));
        // The targets flatten to a, b, b, a. The neighbouring strikes on b share one attack, while
        // the second on a needs a new one because b came between.
        new DynamicAttackSeriesBehaviour(Units(dsl, "e"), Units(dsl, "ab"), strike, Units(dsl, "b"), strike, Units(dsl, "a"), strike)
            .Execute(default, _processor);
        Assert.Equal("start a, a, finish a, start b, b, b, finish b, start a, a, finish a", Log);
    }

    [Fact]
    public void ChanceIsDrawnForEachEntity()
    {
        var dsl = Language(_match.State);
        // One draw is spent per unit even at a chance of one hundred; the false in the middle
        // skips b.
        var random = new ScriptedRandom(true, false, true);
        var total = new MaybeBehaviour(random, dsl, unit => Write(_ => Name(unit.SelectFirst())), Units(dsl, "abc"), dsl.OneHundred).Execute(default, _processor);
        Assert.Equal((0, 2, "a, c"), (random.Remaining, total.TotalDamage, Log));
    }

    [Fact]
    public void AnEffectDrawsItsOwnerBeforeItsStrength()
    {
        var random = new ScriptedRandom(2, 8);
        var dsl = new DSLFactory(_match.State, random, null!, null!);
        var (owner, strength) = (dsl.PickRandomly(Units(dsl, "abc"), 1), dsl.RandomAmount(5, 9));
        new AddStatModifierEffectBehaviour(null!, false, null, owner, EffectType.TakeThis_ExtraDmg, StatType.Attack, strength, null, false)
            .Execute(default, _processor);
        Assert.Equal(0, random.Remaining);
    }

    [Fact]
    public void RepetitionsDoNotStop()
    {
        var dsl = Language(_match.State);
        // A stop does not cut the repetitions short but is kept in the result.
        var result = new RepeatBehaviour(Write(_ => "x", stop: true), dsl.Two).Execute(default, _processor);
        Assert.Equal(("x, x", 2, true), (Log, result.TotalDamage, result.Stop));
        _log.Clear();
        new ForeachBehaviour(dsl, Units(dsl, "ba"), Write(entities => Name(entities.ActiveTarget), stop: true)).Execute(default, _processor);
        // In this form the unit comes through the lambda and the active target stays empty, hence
        // the dash.
        new ForeachBehaviour(dsl, Units(dsl, "c"), unit => Write(entities => Name(unit.SelectFirst()) + Name(entities.ActiveTarget))).Execute(default, _processor);
        Assert.Equal("b, a, c-", Log);
    }

    /// <summary>
    /// Without duplicates a picked unit leaves the pool: from a, b, d the draws 1, 0, 0 take b, a
    /// and d, and five wanted end at three. With duplicates the pool stays whole, so 1 twice gives
    /// b twice.
    /// </summary>
    [Theory]
    [InlineData(5, false, "bad", 1, 0, 0)]
    [InlineData(2, true, "bb", 1, 1)]
    [InlineData(0, false, "")]
    public void PicksAreDrawnOneByOne(int amount, bool allowDuplicates, string expected, params int[] draws)
    {
        var random = new ScriptedRandom([.. draws.Cast<object>()]);
        var dsl = Language(_match.State);
        var picked = new PickRandomAmountSelector(_match.State, Units(dsl, "abd"), amount, random, allowDuplicates).Select();
        Assert.Equal((expected, 0), (string.Concat(picked.Select(Name)), random.Remaining));
    }

    private sealed class Step(Func<AbilityEntities, OperationResult> run) : AbilityBehaviour
    {
        public override OperationResult Execute(in AbilityEntities entities, IOperationProcessor processor) => run(entities);
    }
}
