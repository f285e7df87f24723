using KalnBattle.AI;
using KalnCore;

namespace KalnBattle.Tests;

/// <summary>
/// What the computer makes of every ability in the places of <see cref="AbilityDiaryTests"/>: on whom it would use it, from where, and what that is worth; and
/// for passive abilities and utilities, which places and targets they like. So somebody who strikes friends, heals the healthy or walks into fire is noticed.
/// </summary>
/// <remarks>
/// A line that no longer holds is named with what stands there now. If that was meant, KALN_ANEW=1 ./check test Diary writes all lines anew.
/// The weights are not those of the game, so that who balances them changes nothing here.
/// </remarks>
public class PlaybookDiaryTests
{
    private const int Draws = 10, Restored = 9;

    /// <summary>After two rounds, among enemies who are nearly dead and some who shoot.</summary>
    private static readonly AbilityDiaryTests.Place _later = new(
        " later",
        "u 4/4 RemainingHealth=30 Mechanical Bow, A 4/6 RemainingHealth=3 Bow, B 4/7 RemainingHealth=3, C 5/6 Summon RemainingHealth=3, D 3/6 Bow Chaos, E 6/6 Object, F 5/4 Vehicle Armor=9, " +
        "f 4/3 Chaos Summon RemainingHealth=20 Bow, g 3/4 Vuo Hero RemainingHealth=9, h 3/3 Thessik Bow, i 2/5 Mechanical RemainingHealth=9, Fire 5/5, Darkness 4/5, Darkness 3/5, Ice 4/2, Hill 5/3",
        "i", "", "");

    /// <summary>Somebody has brought three of his kind, one of whom has fallen like two heroes before, and so has an enemy. The ground does much.</summary>
    private static readonly AbilityDiaryTests.Place _family = new(
        " with a family",
        "u 4/4 RemainingHealth=60 Bow, A 4/6 Bow White, B 6/5 RemainingHealth=20 White Movement=0, C 2/5 Mechanical Armor=4, f 4/3 RemainingHealth=50 Dominion Black, g 3/4 Mechanical RemainingHealth=50 Black, " +
        "h 2/3 Hero Chaos, k 1/1 Dominion Hero, l 0/1 Dominion Hero, Fire 6/3, Fire 6/4, Fire 5/3, Contaminated 3/3, FirstAidHeal 4/2, EchoesFromTheVoid_Revive 5/2 f, EchoesFromTheVoid_Revive 3/2 A, BioMinefield_Target C f, BioMinefield_Target A u",
        "kl", "", "");

    /// <summary>The same for one of those whom he brought. It can do little but go and strike.</summary>
    private static readonly AbilityDiaryTests.Place _child = _family with { Name = " as a child" };

    /// <summary>Somebody too weak to kill, whose thoughts strike from afar, some turns later. Friends and ground are such as only few care for.</summary>
    private static readonly AbilityDiaryTests.Place _weak = new(
        " as a weakling",
        "u 4/4 Damage=2 RemainingHealth=20 Skorrani, A 4/6 Thessik, B 5/6 Overwatch, C 3/6 Bow, D 6/5 Armor=4, E 5/7 Summon, f 4/3 PraxillaImperatives VengeanceForTheSerathon Skorrani Bow Chaos, " +
        "g 3/4 Summon Mechanical RemainingHealth=40 PreCalibratedPurgeSolution, h 3/3 Decoy Summon RemainingHealth=20 Bow, i 5/3 Skorrani Summon Bow RemainingHealth=30 Chaos, j 2/4 Object Explodes, " +
        "LightCover 5/4, Shrub_BonusDefense 3/5, DryBush_DefenseBonus 5/5, Neuroparasite A u, Overwatch_AutoAttack C u, Neuroparasite B u",
        "", "", "");

    /// <summary>Nobody can be reached, and the last round but one is over.</summary>
    private static readonly AbilityDiaryTests.Place _far = new(
        " far from all", "u 1/1 Damage=2 Movement=1 RemainingHealth=60, A 8/8, B 8/7 Armor=4, C 7/8 Mechanical, f 0/1 Summon RemainingHealth=50, g 1/0 Summon RemainingHealth=20, h 2/1 Summon, i 3/1 Hero RemainingHealth=20",
        "", "", "");

    /// <summary>Somebody who covers seven tiles, with enemies on two sides.</summary>
    private static readonly AbilityDiaryTests.Place _giant = new(
        " as a giant", "u 4/4+4/5+4/3+3/4+3/5+5/4+5/5 Damage=2 Armor=5, A 4/7 Thessik, B 4/8 RemainingHealth=20, C 5/8, D 3/7 Bow, E 7/5 Thessik Hero, F 7/6, G 8/5 Mechanical, f 2/2 Chaos Hero, g 1/3 Chaos Summon RemainingHealth=50, h 6/2 Bow, Ice 6/6",
        "", "", "");

    /// <summary>Badly wounded in the third round, among kin who can all strike, against armoured enemies who have killed others of his people and were just struck by a mind.</summary>
    private static readonly AbilityDiaryTests.Place _avenger = new(
        " as an avenger",
        "u 4/4 Damage=2 RemainingHealth=15 Synapse, A 4/6 FixedArmor=6, B 5/6 FixedArmor=2 RemainingHealth=50, C 6/5, D 4/5 Summon, f 3/5 Skorrani Synapse, g 5/5 Skorrani, h 3/6 Skorrani Bow Synapse, " +
        "i 6/4 Skorrani Bow, k 2/2 Sylvarin, l 6/2 Sylvarin, PrecisionShot_Aim u",
        "", "", "");

    private static readonly LineDiary _diary = new("ai", "PlaybookDiary.txt");

    [Fact]
    public void TheComputerMakesOfEachAbilityWhatItsLineSays() => _diary.Compare(
        [.. AbilityDiaryTests.Places.Concat([_later, _family, _child, _weak, _far, _giant, _avenger]).AsParallel().AsOrdered().SelectMany(place => new Adviser(place).Tell().ToList())]);

    private sealed class Adviser
    {
        private readonly AbilityDiaryTests.Place _place;
        private readonly Scene _scene;
        private readonly Battle _battle;
        private readonly IEntity _unit;
        private readonly List<UnitPosition> _positions;
        private readonly IUtilitiesDatabase _utilities;
        private readonly UtilityConfig _weights = [];
        private readonly EvenDraws _draws = new();

        public Adviser(AbilityDiaryTests.Place place)
        {
            _place = place;
            _scene = AbilityDiaryTests.Arrange(place, unit =>
            {
                if (place == _weak) unit.Weapons[^1] = new() { DamageProfileType = DamageProfileType.Psychic, Hits = 1, Range = 4 };
            }, isComputer: true, _draws);
            _battle = _scene.Battle;
            // Each name has another weight, but the same one each time.
            UtilitiesConfigCollection all = [];
            foreach (var (type, weights) in UsualWeights.Create()[UtilityConfigCollectionType.Default])
            {
                all[type] = [];
                foreach (var name in weights.Keys) all[type][name] = _weights[name] = 3 + name.Sum(letter => letter) % 17;
            }
            _battle.Configuration.Utilities = new() { [UtilityConfigCollectionType.Default] = all };
            _scene.Start();
            AbilityDiaryTests.Bury(place, _scene);
            for (int round = 0; place == _later && round < 2 || place == _weak && round < 1; round++) _battle.EndRound();
            if (place == _avenger)
            {
                _battle.EndRound();
                _battle.EndRound();
                _battle.Strike(_scene["A"], _scene["k"], 200);
                _battle.Strike(_scene["B"], _scene["l"], 200);
                foreach (var name in new[] { "A", "B" }) _battle.Strike(_scene["f"], _scene[name], 5, profile: DamageProfileType.Psychic);
            }
            _unit = _scene["u"].Entity;
            if (place.Board == _family.Board)
            {
                var child = Bring("u", 5, 4);
                Bring("u", 4, 5);
                _battle.Apply(new KillUnitMessage(Bring("u", 3, 5).Id, 100));
                Bring("A", 5, 5);
                // Nobody acts in the turn in which he comes.
                _battle.EndRound();
                if (place == _child) _unit = child;
            }
            _positions = Query.GetCurrentAndMovablePositionsFor(_unit);
            _utilities = UtilityTests.Utilities(_battle, _battle.Configuration.Utilities);
        }

        private IEntity Bring(string parent, int column, int row)
        {
            _battle.Run(_battle.DSL.Spawn(_battle.DSL.Caster, _battle.DSL.Get(_battle.Tile(column, row)), "Rat", default), _scene[parent]);
            return _battle.Tile(column, row).GetUnit(_battle.State)!;
        }

        private IBattleQuery Query => _battle.Runner.BattleQuery;

        public IEnumerable<string> Tell()
        {
            var operations = _battle.Runner.OperationProcessor;
            var usual = _unit.GetNormalAttackType();
            foreach (var type in _place == _child ? [] : Enum.GetValues<ActiveAbilityType>())
            {
                if (_battle.Runner.PlaybookDatabase.LoadPlaybook(type, fallbackToDefault: false) is not { } playbook) continue;
                bool had = _unit.HasActiveAbility(type);
                if (!had) operations.AddActiveAbility(_unit, type, new(1));
                if (Line($"{type}", Use(type, playbook)) is { } line) yield return line;
                if (!had) operations.RemoveActiveAbility(_unit, type);
                // Whoever learns another regular attack would keep to it, and some of them always kill.
                if (_unit.GetNormalAttackType() == usual) continue;
                operations.RemoveActiveAbility(_unit, usual);
                operations.AddActiveAbility(_unit, usual, new(1));
            }
            foreach (var type in Enum.GetValues<TriggeredAbilityType>())
            {
                if (_battle.Runner.PlaybookDatabase.LoadPlaybook(type) is not { } playbook) continue;
                operations.AddTriggeredAbility(_unit, type, new(1));
                if (Line($"{type}.", Like(playbook)) is { } line) yield return line;
                operations.RemoveTriggeredAbility(_unit, type);
            }
            foreach (var type in Enum.GetValues<UnitSpecificBehaviourType>())
                if (Line($"{type}'s way", Like(_battle.Runner.PlaybookDatabase.LoadPlaybook(type)!)) is { } line) yield return line;
            foreach (var type in Enum.GetValues<UtilityType>())
            {
                // Chance has tests of its own, and some are only weights.
                if (type == UtilityType.Random || Record.Exception(() => _utilities.GetUtility(type, default)) != null) continue;
                if (Line($"={type}", Judge(type)) is { } line) yield return line;
            }
        }

        private string? Line(string name, IEnumerable<string> said)
        {
            _draws.Begin();
            string text;
            try { text = string.Join(", ", said); }
            // Some know only what their ability leaves behind.
            catch (Exception e) when (e is not TimeoutException) { text = e.GetType().Name; }
            return text == "" ? null : $"{name}{_place.Name} | {text}";
        }

        private IEnumerable<string> Use(ActiveAbilityType type, IPlaybook playbook)
        {
            var often = Enumerable.Range(0, Draws).Count(_ => playbook.ShouldEvaluate(_unit) && playbook.ShouldEvaluate(_unit, _positions));
            if (often == 0) yield break;
            if (often < Draws) yield return $"{often} of {Draws} times";
            var places = _positions.ToList();
            playbook.FilterMovementTiles(_unit, ref places);
            List<(string Target, Fix64 Worth, string From)> uses = [];
            foreach (var place in places)
                if (playbook.ShouldEvaluate(_unit, place, places) && Query.HasValidTargets(_unit, place, type)
                    && playbook.Evaluate(_unit, place, null)?.ChooseAction() is { } use)
                    uses.Add((Name(use.Content.Target), use.Utility, Name(place)));
            playbook.ResetCaches();
            foreach (var target in uses.GroupBy(use => use.Target))
            {
                var best = target.Aggregate((a, b) => b.Worth > a.Worth ? b : a);
                yield return $"{target.Key} {Write(best.Worth)} from {best.From}{(target.Count() > 1 ? $" or {target.Count() - 1} more" : "")}";
            }
        }

        private IEnumerable<string> Like(ITriggeredAbilityPlaybook playbook)
        {
            var places = _positions.ToList();
            playbook.FilterMovementTiles(_unit, ref places);
            return (places.SequenceEqual(_positions) ? [] : (string[])[$"stays at {string.Join(' ', places.Select(Name))}"]).Concat(Judge(
                (place, enemy) => playbook.CalculateMovementUtility(new(_unit, place, enemy, null, null), _weights),
                target => playbook.CalculateAttackUtility(Blow(target), _weights),
                target => playbook.CalculateRepairUtility(Repair(target), _weights) + playbook.CalculateRepairUtilityForTarget(Repair(target), _weights)));
        }

        private IEnumerable<string> Judge(UtilityType type)
        {
            var utility = _utilities.GetUtility(type, default);
            return Judge((place, enemy) => utility.EvaluateMovement(new(_unit, place, enemy, null, _unit)), JudgeBlow, target => utility.EvaluateRepair(Repair(target)))
                .Concat(Tell("picks", Query.GetAllAliveUnits().Select(unit => (Name(unit), utility.EvaluateUnit(unit)))));

            Fix64 JudgeBlow(IEntity target)
            {
                var blow = type switch
                {
                    UtilityType.Heal => UtilityAttackCase.ForHealPrediction(_unit, Here, target, Query.GetHealPrediction(_unit, Here.MainTile, target, Restored, HealScope.Unit), Attack),
                    UtilityType.AddedTileEffects => UtilityAttackCase.ForEffect(_unit, Here, target.GetMainTile(_battle.State)!, EffectType.Fire),
                    _ => Blow(target),
                };
                return utility.EvaluateAttack(blow) + (utility.CalculateAttackModifier(blow) ?? 0);
            }
        }

        private UnitPosition Here => _unit.GetUnitPosition(_battle.State);
        private ActiveAbilityType Attack => _unit.GetNormalAttackType();
        private UtilityAttackCase Blow(IEntity target) => UtilityAttackCase.ForDamagePrediction(_unit, Here, target, Query.GetNormalAttackPrediction(_unit, target, Here), Attack);
        private UtilityAttackCase Repair(IEntity target) => UtilityAttackCase.ForRepairPrediction(_unit, Here, target, Query.GetRepairPrediction(_unit, Here, target, Restored, HealScope.Unit), Attack);

        private IEnumerable<string> Judge(Func<UnitPosition, IEntity, Fix64> judgePlace, Func<IEntity, Fix64> judgeBlow, Func<IEntity, Fix64> judgeRepair)
        {
            var others = Query.GetAllAliveUnits().Where(unit => unit != _unit).ToList();
            var enemy = _scene["A"].Entity;
            return Tell("goes to", _positions.Select(place => (Name(place), judgePlace(place, enemy))))
                .Concat(Tell("strikes", others.Select(unit => (Name(unit), judgeBlow(unit)))))
                .Concat(Tell("repairs", others.Select(unit => (Name(unit), judgeRepair(unit)))));
        }

        /// <summary>Those of the same worth stand together, and nobody speaks of what is worth nothing.</summary>
        private static IEnumerable<string> Tell(string what, IEnumerable<(string Name, Fix64 Worth)> all) =>
            all.Where(it => it.Worth != Fix64.Zero).GroupBy(it => it.Worth).OrderByDescending(group => group.Key)
                .Select(group => $"{what} {string.Join(' ', group.Select(it => it.Name))} {Write(group.Key)}");

        private static string Write(Fix64 worth) =>
            worth == BaseUtility.TAKE ? "always" : worth == BaseUtility.REJECT ? "never" : worth == BaseUtility.SKIP ? "not now"
            : worth == BaseUtility.REJECT_IF_VALID_EXISTS ? "rather not" : $"{Math.Round((double)worth, 2)}";

        private string Name(UnitPosition place) => Name(place.MainTile);

        private string Name(IEntity? entity) => entity == null ? "" : _place.Board.Split(", ").Select(entry => entry.Split(' ')[0])
            .FirstOrDefault(name => name.Length == 1 && _scene[name].Id == entity.Id) ?? $"{entity.GetMainTile(_battle.State)?.TileToPosition()}";
    }

    /// <summary>What has one chance in three happens each third time.</summary>
    private sealed class EvenDraws : IPseudoRNG
    {
        private Fix64 _due, _marked;

        public int Seed => 0;

        public void Begin() => _due = 0;
        public int Next(int n) => 0;
        public int Next(int min, int max) => min;
        public Fix64 Next(Fix64 min, Fix64 max) => min;
        public T NextElement<T>(IList<T> list) => list[0];
        public bool NextBool(int probability) => NextBool((Fix64)probability / 99);
        public void Mark() => _marked = _due;
        public void ReturnToMark() => _due = _marked;
        public void AddListener(IRngEventListener? listener) { }

        public bool NextBool(Fix64 probability)
        {
            _due += probability;
            if (_due < 1) return false;
            _due = Fix64.Max(0, _due - 1);
            return true;
        }
    }
}
