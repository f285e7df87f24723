/*
 * Checks how predicted damage is gathered over the tiles a unit can reach, how one tile or
 * prediction is preferred to another, and how the caches in front of these questions behave.
 * Movement runs on the real board, while attacks and predictions are fakes: SetTargets says who
 * can be hit from where, and _damage says how much that would do. Some tests initialize the
 * board's query again with these fakes, which has to happen before they ask it anything.
 */
using KalnBattle.AI;
using KalnCore;

namespace KalnBattle.Tests;

/// <summary>What attacks from different tiles would do, and which tile is best. Damage comes from a table.</summary>
public class TargetPredictionTests
{
    private readonly QueryBoard _board = new("00000", "00000", "00000", "00000", "00000");
    private readonly IEntity _unit, _a, _b;
    private readonly Fake<IAttackQuery> _attack = Fake<IAttackQuery>.New();
    private readonly Fake<IDamagePrediction> _prediction = Fake<IDamagePrediction>.New();
    /// <summary>
    /// Damage by the attacker's main tile, such as "33". It is read at the time of the question, so
    /// a test can change it between two questions; a tile without an entry does 1 to 1.
    /// </summary>
    private readonly Dictionary<string, (int Min, int Max)> _damage = [];
    private readonly DamagePredictionQuery _query;

    public TargetPredictionTests()
    {
        // With a movement of 1 on flat ground the unit's choice is its own tile and the
        // neighbours, and every tile the tests name for it has to be among them.
        _unit = _board.Unit(_board.Human, "22", movement: 1);
        (_a, _b) = (_board.Unit(_board.Computer, "24"), _board.Unit(_board.Computer, "44"));
        _prediction.On(nameof(IDamagePrediction.PredictNormalAttack), arguments => Predict(((UnitPosition)arguments[1]!).MainTile!));
        _query = new(_board.Movement, _attack.Object, _prediction.Object, _board.State);
    }

    private DamagePredictionResult Predict(IEntity tile)
    {
        var (min, max) = _damage.GetValueOrDefault(QueryBoard.Text([tile]), (1, 1));
        return new() { TotalDamage = new(min, max), DefaultScenario = new(100, new(new(min, max), default, default)) };
    }

    /// <summary>
    /// Merges the targets of several tiles into one table, which the fake returns whatever unit or
    /// positions it is asked about. Each answer is a new ValidTargets made from that table.
    /// </summary>
    private void SetTargets(params (string Tile, IEntity[] Targets)[] targets)
    {
        ValidTargets all = new();
        foreach (var (tile, units) in targets) all.Merge(new(_board.Tiles(tile)[0], new OrderedSet<IEntity>(units)));
        _attack.On(nameof(IAttackQuery.GetValidTargets), _ => new ValidTargets(all));
    }

    [Fact]
    public void TheSelectedTileHoldsEvenWhenAnotherGivesMore()
    {
        // The selected tile 23 reaches _a alone, so _a keeps its 1 to 1 although 33 would do 5.
        // For _b the other tiles have to be searched, which is why both units are among the keys.
        SetTargets(("23", [_a]), ("33", [_a, _b]), ("32", [_b]), ("21", [_b]));
        _damage["33"] = (5, 5);
        _damage["32"] = (3, 9);
        _damage["21"] = (4, 8);
        var predictions = _query.GetAllPredictions(_unit, _board[2, 3], ActiveAbilityType.Brem_NormalAttack);
        Assert.Equal([_a, _b], predictions.Keys);
        Assert.Equal(new(1, 1), predictions[_a].TotalDamage);
    }

    /// <summary>
    /// The second tile takes over when one end is higher and the other no lower. Against 3 to 9,
    /// both 4 to 9 and 3 to 10 win, but 4 to 8 loses at the top and 2 to 12 at the bottom, so the
    /// first tile stays.
    /// </summary>
    [Theory]
    [InlineData(3, 9, 4, 8, 3, 9)]
    [InlineData(3, 9, 4, 9, 4, 9)]
    [InlineData(3, 9, 3, 10, 3, 10)]
    [InlineData(3, 9, 2, 12, 3, 9)]
    public void APredictionIsBetterWhenItIsNoWorseAtEitherEnd(int min1, int max1, int min2, int max2, int min, int max)
    {
        // The tiles are taken in the order in which the movement query lists them, so that the
        // first pair of numbers belongs to the tile that comes first. The unit's own tile is left
        // out: it is the selected one below and offers no target, which forces the search.
        var tiles = _board.Movement.GetMovableTilesFor(_unit).Where(tile => !tile.Equals(_board[2, 2])).Take(2).Select(tile => QueryBoard.Text([tile])).ToList();
        SetTargets((tiles[0], [_b]), (tiles[1], [_b]));
        _damage[tiles[0]] = (min1, max1);
        _damage[tiles[1]] = (min2, max2);
        Assert.Equal(new(min, max), _query.GetAllPredictions(_unit, _board[2, 2], ActiveAbilityType.Brem_NormalAttack)[_b].TotalDamage);
    }

    [Fact]
    public void PredictionsAreRememberedUntilTheNextMessage()
    {
        var cached = new CachedDamagePrediction(_prediction.Object);
        Assert.Equal(1, Ask().TotalDamage.Min);
        // The table changes behind the cache, so the old 1 has to come back until Invalidate is
        // called, and 7 after it.
        _damage["22"] = (7, 7);
        Assert.Equal(1, Ask().TotalDamage.Min);
        cached.Invalidate();
        Assert.Equal(7, Ask().TotalDamage.Min);

        DamagePredictionResult Ask() => cached.PredictNormalAttack(_unit, new(_board[2, 2]), _a, bypassArmor: false);
    }

    [Fact]
    public void AllTargetsAreRememberedApartForUnitsThatHaveMoved()
    {
        var wrapped = Fake<IDamagePredictionQuery>.New();
        // The answer depends on the movement flag, two targets or one, so a cache that left the
        // flag out of its key would return the wrong number.
        wrapped.On(nameof(IDamagePredictionQuery.GetAllValidTargetsFromAllPossibleMovementTiles), arguments =>
            (bool)arguments[2]! ? new ValidTargets(_board[2, 2], [_a, _b]) : new ValidTargets(_board[2, 2], [_a]));
        var cached = new CachedDamagePredictionQuery(wrapped.Object);
        for (int round = 0; round < 2; round++)
        {
            Assert.Equal(2, Count(ignoreMovementFlag: true));
            Assert.Equal(1, Count(ignoreMovementFlag: false));
        }
        // Four questions, but just two calls: the second round is answered from memory.
        Assert.Equal(2, wrapped.Calls.Count);

        int Count(bool ignoreMovementFlag)
        {
            var targets = cached.GetAllValidTargetsFromAllPossibleMovementTiles(_unit, ActiveAbilityType.Brem_NormalAttack, ignoreMovementFlag);
            int count = targets.AllTargets.Count;
            // Changes the answer on purpose. The second round still has to count 2 and 1, so what
            // a caller does to its result must not reach the remembered one.
            targets.Remove(_a);
            return count;
        }
    }

    [Fact]
    public void TheSearchForAllTargetsCanBeSpreadOverSteps()
    {
        string positions = "";
        _attack.On(nameof(IAttackQuery.GetValidTargetsInSteps), arguments =>
        {
            // Keeps the positions that were handed to the attack query, to check further down that
            // the search covers the unit's own tile as well as a tile it can move to.
            positions = QueryBoard.Text(((OrderedSet<UnitPosition>)arguments[1]!).Select(position => position.MainTile!));
            return new List<ValidTargets?> { new(_board[2, 2], [_a]), new(_board[2, 2], [_a, _b]) }.GetEnumerator();
        });
        _board.Query.Initialize(
            _board.Movement, _attack.Object, _board.Effects.Object, _query, null!, null!, _board.Configuration, null!, [], _board.Configuration.Victory,
            _board.Configuration.Turn);
        List<ValidTargets?> steps = [];
        // Steps through the search by hand. Steps that are still under way give null and the last
        // one gives the result, so a caller has to go on to the end.
        for (var search = _board.Query.GetAllValidTargetsFromAllPossibleMovementTilesInSteps(_unit, ActiveAbilityType.Brem_NormalAttack); search.MoveNext();) steps.Add(search.Current);
        Assert.Equal([null, null, null], steps[..^1]);
        Assert.Equal([_a, _b], steps[^1]!.AllTargets);
        Assert.Contains("22", positions);
        Assert.Contains("23", positions);
    }

    /// <summary>
    /// Gaps are measured from the score that leads so far, and exactly one point is too much either
    /// way. After 5.0 a 6.0 neither joins nor takes over, and a 4.0 is left out. A 6.5 is more than
    /// a point ahead, so it drops 5.0 and becomes the new measure, which 6.2 then joins.
    /// </summary>
    [Theory]
    [InlineData("5.0 5.5 6.0", "00 10")]
    [InlineData("5.0 6.5 6.2", "10 20")]
    [InlineData("5.0 4.0 4.5", "00 20")]
    public void TheBestTilesForAnAttackLieWithinAPoint(string scores, string expected)
    {
        // Scores are kept as whole tenths, so "5.5" becomes 55 and is divided by 10 as a Fix64
        // below. This keeps the gaps of one point exact.
        var points = scores.Split(' ').Select(score => int.Parse(score.Replace(".", ""))).ToList();
        var damageQuery = Fake<IDamagePredictionQuery>.New().On(nameof(IDamagePredictionQuery.GetAllPredictionsToAttack), _ =>
        {
            OrderedDictionary<IEntity, DamagePredictionResult> predictions = [];
            // Tile i of the bottom row stands for score i, which the utility fake finds again by
            // the caster's column. The predictions themselves stay empty because that fake does
            // not look at them.
            for (int i = 0; i < points.Count; i++) predictions.Add(_board[i, 0], default);
            return predictions;
        });
        var utility = Fake<IUtility>.New().On(nameof(IUtility.EvaluateAttack), arguments =>
            (Fix64)points[((UtilityAttackCase)arguments[0]!).CasterTile!.GetCoordinates().Column] / 10);
        string candidates = "";
        // The tiles that remain are passed here for the last choice, so the test looks at this
        // argument; the null returned leaves the query's own answer without meaning.
        _attack.On(nameof(IAttackQuery.GetBestTileToAttackFrom), arguments =>
        {
            candidates = QueryBoard.Text((OrderedSet<IEntity>)arguments[1]!);
            return null;
        });
        _board.Query.Initialize(
            _board.Movement, _attack.Object, _board.Effects.Object, damageQuery.Object, null!, utility.Object, _board.Configuration, null!, [],
            _board.Configuration.Victory, _board.Configuration.Turn);
        _board.Query.GetBestTileToAttackFrom(_unit, _a, ActiveAbilityType.Brem_NormalAttack);
        Assert.Equal(expected, candidates);
    }

    [Fact]
    public void TheMostTellingReasonCountsUnlessOnePositionIsValid()
    {
        // The reason that should win stands in the middle, so taking the first or the last answer
        // would fail. Once the queue is empty the remaining positions answer TargetIsInRange,
        // which is the less telling one.
        var reasons = new Queue<TargetingRule>([TargetingRule.TargetIsInRange, TargetingRule.CasterCanMove, TargetingRule.CasterHasNotMoved]);
        _attack.On(nameof(IAttackQuery.GetInvalidTargetReason), _ =>
            (reasons.TryDequeue(out var reason) ? reason : TargetingRule.TargetIsInRange).GenericBrokenTargetingRule());
        _board.Query.Initialize(
            _board.Movement, _attack.Object, _board.Effects.Object, null!, null!, null!, _board.Configuration, null!, [], _board.Configuration.Victory,
            _board.Configuration.Turn);
        Assert.Equal(TargetingRule.CasterCanMove, Ask());
        // None means that a position is valid. It comes second, after a reason that won before,
        // and still decides the answer.
        foreach (var reason in new[] { TargetingRule.CasterCanMove, TargetingRule.None }) reasons.Enqueue(reason);
        Assert.Equal(TargetingRule.None, Ask());

        TargetingRule Ask() =>
            _board.Query.GetMainInvalidTargetReasonForAllMovementTiles(_unit, _a, ActiveAbilityType.Brem_NormalAttack).Type;
    }
}
