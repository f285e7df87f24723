/*
 * Runs abilities through whole battles to find exceptions, contradictions in the state and results
 * that differ from run to run. For a type, TryAll lets the given function build and fight two
 * separate battles and compares what they told. SmallBattle sets the scene; UseSomehow and FightOn
 * send their messages through Do, which applies one and then has Verify search the state. Failures
 * are gathered by type, so that one test reports them together.
 */
using System.Collections.Concurrent;
using KalnCore;

namespace KalnBattle.Tests;

/// <summary>
/// Every ability there is in a small battle of its own: it is used where it may be, and three rounds go by in which both sides fight on.
/// Whatever it does, the battle must stay sound and tell the same when it is repeated.
/// </summary>
[Trait("Category", "Slow")]
public class AbilitiesInBattleTests
{
    /// <summary>For machines, for units of several tiles, after other abilities, or on targets that this battle does not have.</summary>
    private static readonly ActiveAbilityType[] _unused =
    [
        ActiveAbilityType.None, ActiveAbilityType.GetOverHere, ActiveAbilityType.FlameShield, ActiveAbilityType.MechRepair,
        ActiveAbilityType.PrecisionShot_Attack, ActiveAbilityType.PrecisionShot, ActiveAbilityType.Burrowers_Appear,
        ActiveAbilityType.GarrotvineCannon, ActiveAbilityType.NeedsMorePokka, ActiveAbilityType.TheLantern, ActiveAbilityType.SorcerousFacade,
        ActiveAbilityType.Reveal, ActiveAbilityType.AlphaWarrior, ActiveAbilityType.GunnersKillOnSight,
        ActiveAbilityType.TheWailingDoomSweeps, ActiveAbilityType.TheWailingDoomStrikes, ActiveAbilityType.SentinelDirectives,
        ActiveAbilityType.DutyEternal, ActiveAbilityType.EntropyCannons, ActiveAbilityType.SolarAtomizer, ActiveAbilityType.TestDamageMachine,
    ];

    [Fact]
    public void ActiveAbilities()
    {
        // Filled from several threads at once, and twice for a type, since TryAll fights its
        // battle twice; hence Distinct below.
        var unused = new ConcurrentBag<ActiveAbilityType>();
        TryAll(ComputerBattle.Active, type =>
        {
            var battle = new SmallBattle(unit => unit.ActiveAbilities.Add(type));
            if (battle.UseSomehow(type)) return battle.FightOn();
            // Some are for later turns.
            battle.FightOn(rounds: 1);
            // One round is two turns, so the first side is to move again. A type without a target
            // even now is noted, but its battle still goes on.
            if (!battle.UseSomehow(type)) unused.Add(type);
            return battle.FightOn();
        });
        // Sorted by enum value, so _unused must be kept in that order. The test also fails when a
        // listed ability does find a target, which then has to leave the list.
        Assert.True(unused.Distinct().Order().SequenceEqual(_unused), string.Join(' ', unused.Distinct().Order()));
    }

    /// <summary>
    /// No message uses a passive ability; it can only respond to what happens in the fighting.
    /// </summary>
    [Fact]
    public void PassiveAbilities() => TryAll(ComputerBattle.Passive, type => new SmallBattle(unit => unit.PassiveAbilities.Add(type)).FightOn());

    /// <param name="fight">Returns all that was told.</param>
    private static void TryAll<T>(T[] types, Func<T, string> fight) where T : struct, Enum
    {
        var failures = new ConcurrentDictionary<T, string>();
        Parallel.ForEach(types, new ParallelOptions { MaxDegreeOfParallelism = 4 }, type =>
        {
            try
            {
                // Each call makes a new battle, so state that outlives a battle or an unstable
                // order can show up as a difference.
                if (fight(type) != fight(type)) failures[type] = "It does not do the same twice";
            }
            catch (Exception e)
            {
                // Names just the first stack frame whose line contains /src/, if there is one.
                failures[type] = $"{e.GetType().Name}: {e.Message}{e.StackTrace?.Split('\n').FirstOrDefault(line => line.Contains("/src/"))}";
            }
        });
        Assert.True(failures.IsEmpty, string.Join('\n', failures.OrderBy(failure => failure.Key).Select(failure => $"{failure.Key}: {failure.Value}")));
    }

    /// <summary>Two sides with a machine, a wounded and a dead among them, and one unit at 4/4 that matters.</summary>
    private sealed class SmallBattle
    {
        private readonly Battle _battle = new();
        private readonly Piece _unit;

        public SmallBattle(Action<UnitConfiguration> configure)
        {
            foreach (var profile in Enum.GetValues<DamageProfileType>()) _battle.Configuration.Damage.DamageProfiles[profile] = new(profile, 20, null);
            _unit = _battle.Add(Battle.You, 4, 4, configure);
            _battle.Add(Battle.You, 4, 3, friend =>
            {
                friend.RemainingHealth = 60;
                friend.Traits.AddRange([UnitTrait.Mechanical, UnitTrait.Summon]);
            });
            _battle.Add(Battle.You, 3, 4, friend => friend.RemainingHealth = 60);
            // Added alive and killed by a message after the start, so that it dies by the battle's
            // own rules and leaves behind what a dead unit leaves.
            var dead = _battle.Add(Battle.You, 2, 2);
            _battle.Add(Battle.Foe, 4, 5, enemy => enemy.RemainingHealth = 15);
            _battle.Add(Battle.Foe, 5, 4, enemy => enemy.Traits.Add(UnitTrait.Hero));
            _battle.Add(Battle.Foe, 4, 7, enemy => enemy.Traits.AddRange([UnitTrait.Mechanical, UnitTrait.Summon]));
            _battle.Add(Battle.Foe, 8, 8);
            _battle.ConfigureAbilities(range: 3);
            _battle.Start();
            Do(new KillUnitMessage(dead.Id, 100));
        }

        public bool UseSomehow(ActiveAbilityType type)
        {
            var position = _unit.Entity.GetUnitPosition(_battle.State);
            var ability = _battle.Runner.AbilitiesDatabase.GetActive(type);
            var targets = _battle.Runner.OperationProcessor.SimulateEffects(_unit.Entity, position, () => ability.GetValidTargets(_unit.Entity, position));
            if (targets.AllTargets.Count == 0)
                return false;
            Do(new ActiveAbilityMessage(_unit.Id, targets.AllTargets.First().Id, type, skipFlags: false));
            return true;
        }

        /// <summary>Whoever has an enemy beside it attacks.</summary>
        public string FightOn(int rounds = 3)
        {
            // Three rounds make 6 turns, fewer if the match is finished before.
            for (var turn = 0; turn < 2 * rounds && !_battle.State.IsMatchFinished(); turn++)
            {
                var player = _battle.State.GetCurrentPlayer()!;
                // A copy, because attacks in the loop can kill units and change what the query
                // gives.
                foreach (var unit in _battle.Runner.InternalBattleQuery.GetAllAliveUnits(player.Id).ToList())
                {
                    // An earlier attack may have passed the turn on or killed this unit, which
                    // then must not be sent to attack.
                    if (_battle.State.GetCurrentPlayer() != player || !unit.IsAlive(_battle.State)) continue;
                    var type = unit.GetNormalAttackType();
                    var position = unit.GetUnitPosition(_battle.State);
                    var targets = _battle.Runner.OperationProcessor.SimulateEffects(
                        unit, position, () => _battle.Runner.AbilitiesDatabase.GetActive(type).GetValidTargets(unit, position)).AllTargets;
                    if (targets.Count > 0) Do(new ActiveAbilityMessage(unit.Id, targets.First().Id, type, skipFlags: false));
                }
                // Sent only while the turn is still this player's, or it would end the opponent's
                // turn.
                if (_battle.State.GetCurrentPlayer() == player) Do(new EndTurnMessage());
            }
            return _battle.Output;
        }

        /// <summary>
        /// Checks after each message, so that a contradiction is reported with the message that led
        /// to it. Exceptions from Apply itself pass through unchanged.
        /// </summary>
        private void Do(IInputMessage message)
        {
            _battle.Apply(message);
            try
            {
                Verify();
            }
            catch (InvalidOperationException e)
            {
                throw new InvalidOperationException($"After {message}: {e.Message}");
            }
        }

        /// <summary>
        /// Looks from both sides: living units must be found on their tiles, and units found on
        /// tiles must be alive and list that tile. The first direction alone would miss a tile that
        /// still holds a unit which has left it.
        /// </summary>
        private void Verify()
        {
            var state = _battle.State;
            Refuse(state.InAtomicMode || state.IsAutomaticEffectUpdatesPaused || state.HasCurrentAttack() || state.InSimulationMode, "something was not ended");
            foreach (var unit in _battle.Runner.InternalBattleQuery.GetAllUnits())
            {
                var (health, maximum) = (unit.GetStat(StatType.Health, StatPart.Current), unit.GetStat(StatType.Health, StatPart.Maximum));
                if (!unit.IsAlive(state))
                {
                    Refuse(unit.GetOwnedEffects(state).Count > 0, $"{unit} is dead and has {string.Join(' ', unit.GetOwnedEffects(state))}");
                    continue;
                }
                // Steppable units may have health below 1, others may not; neither may exceed the
                // maximum. So 0 of 60 passes only for a steppable one, and 61 of 60 for none.
                Refuse(!unit.IsSteppable() && health < 1 || health > maximum, $"{unit} has {health} of {maximum} health");
                foreach (var tile in unit.GetTiles(state))
                    Refuse(tile.GetUnit(state) != unit, $"{unit} stands where {tile.GetUnit(state)?.ToString() ?? "nobody"} is");
            }
            foreach (var tile in state.GetAllTiles())
                if (tile.GetUnit(state) is { } unit)
                    Refuse(!unit.IsAlive(state) || !unit.GetTiles(state).Contains(tile), $"{unit} is still on {tile}");

            static void Refuse(bool wrong, string reason)
            {
                if (wrong) throw new InvalidOperationException(reason);
            }
        }
    }
}
