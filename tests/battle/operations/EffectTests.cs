/*
 * Checks the life of effects in a running battle: adding, renewing, levelling, refreshing and
 * removing them, and asking what-if questions that must leave no trace. The constructor sets up
 * one unit for each side and starts the battle. The tests then go through the OperationProcessor,
 * mostly by way of the Add helper, and look at the effect components, the unit's stats and the
 * entity pools. The what-if tests compare a description of the state and the next random number
 * before and after a simulation.
 */
namespace KalnBattle.Tests;

public class EffectTests
{
    private readonly Battle _battle = new();
    private readonly Piece _unit, _other;

    public EffectTests()
    {
        _unit = _battle.Add(Battle.You, 2, 2);
        _other = _battle.Add(Battle.Foe, 6, 6);
        // The drone test adds its pieces by this name, so the definition has to be there before
        // the battle starts.
        _battle.Define("Archer", unit => unit.Weapons[0].Range = 3);
        _battle.Start();
    }

    private IOperationProcessor Processor => _battle.Runner.OperationProcessor;

    /// <summary>
    /// Adds an effect to the unit, which also owns it unless another owner is named. The result is
    /// null when no new effect came into being, be it that an existing one was renewed or that a
    /// shield kept it away.
    /// </summary>
    private IEntity? Add(EffectType type, int? turns = null, IEntity? owner = null, IEntity? parent = null, int? level = null) =>
        Processor.AddEffect(
            _unit.Entity, owner ?? _unit.Entity, AddEffectBehaviour.DefaultEffectBuilder(default), type,
            new() { Turns = turns, ParentEffect = parent, StartLevel = level }).EffectAdded;

    /// <summary>
    /// Runs the behaviour that raises attack, not a bare AddEffect, so that the change of the stat
    /// is part of what is tested.
    /// </summary>
    private void AddToAttack(int amount, EffectType type = EffectType.Test_StaticStatModifier) => new AddStatModifierEffectBehaviour(
        _battle.Runner.Services.Logger, false, null, new EntitySelector(_battle.State, _unit.Entity), type, StatType.Attack,
        new DirectAmount(amount), null, false).Execute(default, Processor);

    [Fact]
    public void AStatModifierThatIsAddedAgainGrowsAndIsTakenBackWhole()
    {
        AddToAttack(2);
        Assert.Equal(12, _unit.Damage);
        AddToAttack(2);
        Assert.Equal(14, _unit.Damage);
        // Both additions have to be undone together: 10 + 2 + 2 is 14, and removal leads back to
        // 10, not to 12.
        Processor.RemoveEffects(_unit.Entity);
        Assert.Equal(10, _unit.Damage);
    }

    [Fact]
    public void AnEffectAddedAgainIsRenewed()
    {
        var effect = Add(EffectType.Vastreel, turns: 3, level: 4)!.GetComponent<EffectComponent>();
        // Lowered by hand, so that a renewal can be told from a count that was never touched.
        effect.RemainingTurns = 1;
        Assert.Null(Add(EffectType.Vastreel, turns: 2));
        // The new turns replace the old ones, both initial and remaining. No level was given this
        // time, so the level falls from 4 to 1 and is not kept.
        Assert.Equal((2, 2, 1), (effect.InitialTurns, effect.RemainingTurns, effect.Level));
        // Without turns the renewal leaves the count as it is.
        Assert.Null(Add(EffectType.Vastreel));
        Assert.Equal(2, effect.RemainingTurns);
    }

    [Fact]
    public void PartsGoWithTheWhole()
    {
        var whole = Add(EffectType.Clone)!;
        // Same type and same unit, but no parent. It must stay, which shows that parts are found
        // by their parent and not by their type.
        var other = Add(EffectType.Clone_Child)!;
        var part = Add(EffectType.Clone_Child, parent: whole)!;
        Processor.RemoveEffect(whole);
        Assert.True(part.GetComponent<EffectComponent>().Removed);
        Assert.Equal([other.Id], _unit.Entity.GetComponent<EffectsOwnedComponent>().ActiveEffectIds);
    }

    [Fact]
    public void AnEffectWhoseTurnsAreOverIsLostAndGoes()
    {
        var effect = Add(EffectType.Test_PositiveUnitEffect, turns: 3)!;
        Assert.True(_unit.Has(EffectType.Test_PositiveUnitEffect));
        Assert.Contains(effect.Id, _unit.Entity.GetComponent<UnitComponent>().PositiveUnitEffects);
        // Changes are relative: 3 + 1 is 4. Taking 5 from that goes below zero, which ends the
        // effect just as reaching zero would.
        Processor.ChangeEffectTurns(effect, 1);
        Assert.Equal(4, effect.GetComponent<EffectComponent>().RemainingTurns);
        Processor.ChangeEffectTurns(effect, -5);
        Assert.False(_unit.Has(EffectType.Test_PositiveUnitEffect));
        Assert.True(effect.GetComponent<EffectComponent>().Removed);
        // The unit keeps its own list of positive effects beside the pool of playing ones. An
        // effect that ends has to leave both, or the unit would still count it.
        Assert.Empty(_unit.Entity.GetComponent<UnitComponent>().PositiveUnitEffects);
        Assert.DoesNotContain(effect, _battle.State.GetPool(EntityPool.PlayingEffects));
    }

    /// <summary>Whoever shows them has to know which of them ends.</summary>
    [Fact]
    public void EffectsOfATypeAreToldApart()
    {
        foreach (var effect in new[] { Add(EffectType.Test_PositiveUnitEffect), Add(EffectType.Test_PositiveUnitEffect, owner: _other.Entity) })
            Assert.Contains($"Tag=Effect_Id:{(int)effect!.Id}\n", _battle.Output);
    }

    [Fact]
    public void AnEnemysShieldKeepsEffectsAway()
    {
        Processor.CreateShield(_unit.Entity, 10, friendly: false, null, null, null, combineAmount: false);
        Assert.Null(Add(EffectType.Test_PositiveUnitEffect));
        // Replaces the shield of the enemy, as the amounts are not combined. Nothing but the side
        // of the shield has changed, and now the effect gets through.
        Processor.CreateShield(_unit.Entity, 10, friendly: true, null, null, null, combineAmount: false);
        Assert.NotNull(Add(EffectType.Test_PositiveUnitEffect));
    }

    /// <summary>Two drones help nobody twice, and whoever loses one still has the other.</summary>
    [Fact]
    public void OfEffectsThatDoNotAddUpTheNextOneCountsOnceTheFirstIsGone()
    {
        const EffectType help = EffectType.DefenderOfTheCommonWeal_ExtraDmgDrone;
        // The friend stands between the two owners, at 2,3 with the owners at 2,2 and 2,4, so both
        // drones could help it.
        Piece friend = _battle.Add("Archer", Battle.You, 2, 3), second = _battle.Add("Archer", Battle.You, 2, 4);
        IEntity first = Add(help)!, next = Add(help, owner: second.Entity)!;
        Assert.Equal((true, false), (Helps(first), Helps(next)));
        // A refresh without any change must not hand the friend over from one drone to the other.
        Processor.RefreshEffects(new RefreshEffectOptions(RefreshEffectType.Automatically, RefreshEffectTrigger.Custom));
        Assert.Equal((true, false), (Helps(first), Helps(next)));
        Processor.RemoveEffect(first);
        // The second drone takes over as part of the removal, without a further refresh by the
        // test.
        Assert.Equal((false, true), (Helps(first), Helps(next)));

        bool Helps(IEntity effect) => effect.GetComponent<EffectComponent>().TargetIds.Contains(friend.Id);
    }

    [Fact]
    public void UnitsAreFreedOfGoodOrBadEffects()
    {
        Add(EffectType.Test_PositiveUnitEffect);
        Add(EffectType.Test_NegativeUnitEffect);
        Assert.Equal(1, Processor.RemoveUnitEffects(_unit.Entity, true, false, EffectType.Test_PositiveUnitEffect).RemovedUnitEffects);
        // The positive effect, whose type was passed last, is still there after the first call.
        // With both flags set and null as the type, neither effect is left.
        Assert.True(_unit.Has(EffectType.Test_PositiveUnitEffect));
        Assert.Equal(2, Processor.RemoveUnitEffects(_unit.Entity, true, true, null).RemovedUnitEffects);
        Assert.False(_unit.Has(EffectType.Test_PositiveUnitEffect) || _unit.Has(EffectType.Test_NegativeUnitEffect));
    }

    /// <summary>
    /// From 3, adding 2 stops at the limit of 4. From 5, which is already above that limit, adding
    /// 1 still gives 6: the level is not pulled down to the limit. Without a limit 3 + 2 is 5, and
    /// 3 - 9 stops at 0.
    /// </summary>
    [Theory]
    [InlineData(3, 2, 4, 4)]
    [InlineData(5, 1, 4, 6)]
    [InlineData(3, 2, null, 5)]
    [InlineData(3, -9, null, 0)]
    public void LevelsRiseToTheirLimitAndFallToNone(int from, int amount, int? max, int expected)
    {
        var effect = Add(EffectType.Vastreel, level: from)!;
        if (amount > 0) Processor.IncreaseEffectLevel(effect, amount, max);
        else Processor.DecreaseEffectLevel(effect, -amount);
        Assert.Equal(expected, effect.GetComponent<EffectComponent>().Level);
    }

    [Fact]
    public void EffectsWaitWhileUpdatesArePausedUnlessForced()
    {
        var effect = Add(EffectType.Clone, turns: 1)!.GetComponent<EffectComponent>();
        // Makes the effect due for removal without going through ChangeEffectTurns, which would
        // end it right away.
        effect.RemainingTurns = 0;
        Processor.PauseAutomaticEffectUpdates();
        // Pauses are counted. Two of them need two releases, so the first release further down
        // changes nothing.
        Processor.PauseAutomaticEffectUpdates();
        Processor.RefreshEffects(new RefreshEffectOptions(RefreshEffectType.Automatically, RefreshEffectTrigger.TurnChanged));
        Processor.UnpauseAutomaticEffectUpdates();
        Assert.False(effect.Removed);
        // Adding and deactivating a single effect work at once, although one pause is still in
        // force.
        var forced = Add(EffectType.Test_PositiveUnitEffect)!;
        Assert.True(_unit.Has(EffectType.Test_PositiveUnitEffect));
        Processor.DeactivateEffect(forced);
        Assert.False(_unit.Has(EffectType.Test_PositiveUnitEffect));
        // The last release makes up for the missed update itself: the overdue effect goes without
        // another call to RefreshEffects.
        Processor.UnpauseAutomaticEffectUpdates();
        Assert.True(effect.Removed);
    }

    /// <summary>Everything that the next steps of the battle depend on.</summary>
    private string Describe() => MatchStateJson.Write(_battle.State)
        + string.Join(' ', Enum.GetValues<EntityPool>().Select(pool => string.Join(',', _battle.State.GetPool(pool).Select(entity => (int)entity.Id))))
        + (_battle.State.InSimulationMode, _battle.State.IsAutomaticEffectUpdatesPaused, _battle.State.InAtomicMode, _battle.State.TryDequeueBattleEvent(out _));

    [Fact]
    public void AWhatIfAboutNobodyIsAnsweredToo()
    {
        Add(EffectType.Untargetable);
        // With no entity to change, the question is still asked and its answer handed back.
        Assert.Equal(7, Processor.SimulateEffects(null, EffectType.Untargetable, () => 7, EntityId.NO_ENTITY));
    }

    /// <summary>
    /// The names choose a branch in Ask. "nested" has none of its own and takes the last one.
    /// </summary>
    public static TheoryData<string> WhatIfs => ["move", "stay", "effect", "nested", "off the board"];

    [Theory]
    [MemberData(nameof(WhatIfs))]
    public void AWhatIfLeavesNoTraceAlsoWhenItFails(string whatIf)
    {
        Add(EffectType.Untargetable, owner: _other.Entity);
        AddToAttack(2, EffectType.Kaln_FiringPosition_ExtraDamage);
        // Taken off before the first description, so the unit must be without a tile again after
        // each what-if.
        if (whatIf == "off the board") Processor.RemoveUnitFromTiles(_unit.Entity, true);
        var random = _battle.Runner.Services.Random;
        var before = Describe();
        var next = Next();

        Assert.Equal(7, Ask(() => 7));
        // The second question fails midway. The state is compared after both, so it has to be
        // restored when the answer throws as well.
        Assert.Throws<InvalidOperationException>(() => Ask<int>(() => throw new InvalidOperationException()));
        Assert.Equal(before, Describe());
        // The description does not cover the random generator, so its next number is compared
        // separately.
        Assert.Equal(next, Next());

        // The draw itself is taken back by asking for it in a what-if.
        int Next() => Processor.SimulateEffects(_other.Entity, _other.Entity.GetUnitPosition(_battle.State), () => random.Next(1000000));

        // Each branch tells Meddle the column at which the unit must stand during the question.
        // The nested one moves it to 3,3 and from there to 5,5, so the inner place counts.
        T Ask<T>(Func<T> answer) => whatIf switch
        {
            "move" or "off the board" => Processor.SimulateEffects(_unit.Entity, _battle.Tile(5, 5), () => Meddle(5, answer)),
            "stay" => Processor.SimulateEffects(_unit.Entity, _battle.Tile(2, 2), () => Meddle(2, answer)),
            "effect" => Processor.SimulateEffects(_unit.Entity, EffectType.Untargetable, () =>
            {
                Assert.False(_unit.Entity.IsTargetable());
                return Meddle(2, answer);
            }, EntityId.NO_ENTITY),
            _ => Processor.SimulateEffects(_unit.Entity, _battle.Tile(3, 3), () => Processor.SimulateEffects(_unit.Entity, _battle.Tile(5, 5), () => Meddle(5, answer))),
        };

        T Meddle<T>(int column, Func<T> answer)
        {
            Assert.True(_battle.State.InSimulationMode);
            Assert.Same(_unit.Entity, _battle.Tile(column, column).GetUnit(_battle.State));
            // Moves the generator far ahead, so that a restore that forgets it shows up in the
            // next number.
            for (var i = 0; i < 700; i++) random.Next(3);
            var added = Add(EffectType.Clone, owner: _other.Entity);
            // The pause and the atomic counter are raised and not lowered again, and an effect is
            // added and removed. The end of the what-if has to take all of this back.
            Processor.PauseAutomaticEffectUpdates();
            _battle.State.IncreaseAtomicModeCounter();
            Processor.RemoveEffect(added!);
            return answer();
        }
    }
}
