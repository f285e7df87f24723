using KalnCore;

namespace KalnBattle.Tests;

/// <summary>A soldier C in the middle: friend F and enemies E and O beside it, G two tiles away, X far off.</summary>
public class TargetingQueryTests
{
    private readonly Battle _battle = new();
    private readonly Dictionary<char, Piece> _pieces = [];

    public TargetingQueryTests()
    {
        Add('C', Battle.You, 4, 4);
        Add('F', Battle.You, 4, 5);
        Add('E', Battle.Foe, 4, 3);
        Add('G', Battle.Foe, 4, 2);
        Add('X', Battle.Foe, 4, 8);
        Add('O', Battle.Foe, 5, 4, unit => unit.Traits.AddRange([UnitTrait.Object, UnitTrait.Immovable]));
        _battle.Configuration.Targeting.EnableObscuringTerrain = true;
    }

    private IEntity Caster => _pieces['C'].Entity;
    private TargetingQuery Query => (TargetingQuery)_battle.Runner.TargetingQuery;

    private void Add(char name, PlayerId player, int column, int row, Action<UnitConfiguration>? configure = null)
    {
        _battle.Define(name.ToString(), configure);
        _pieces.Add(name, _battle.Add(name.ToString(), player, column, row));
    }

    private static TargetingOptions Options(TargetingRule rules, int range = 2, bool isSelfCasting = false) =>
        new(isSelfCasting, TargetingRange.CustomRange(range), RangedBool.False, rules);

    private string Targets(TargetingOptions options, bool onlySendFirst = false) =>
        Text(Query.GetValidTargets(Caster, Caster.GetUnitPosition(_battle.State), options, onlySendFirst).AllTargets);

    private static string Text(IEnumerable<IEntity> entities) =>
        string.Concat(entities.Select(entity => entity.IsTile() ? $"{entity.GetCoordinates().Column}{entity.GetCoordinates().Row} " : entity.GetUnitId())).Trim();

    private TargetingRule Reason(char target, TargetingOptions options) =>
        Query.GetInvalidTargetReason(Caster, Caster.GetTiles(_battle.State), _pieces[target].Entity, options).Type;

    private void SetElevation(int column, int row, int elevation) => _battle.Tile(column, row).GetComponent<TileComponent>().Elevation = elevation;

    [Theory]
    [InlineData(TargetingRule.TargetIsEnemy, 2, "EGO")]
    [InlineData(TargetingRule.TargetIsEnemy, 1, "EO")]
    [InlineData(TargetingRule.TargetIsEnemy | TargetingRule.TargetIsAtRange, 2, "G")]
    [InlineData(TargetingRule.TargetIsEnemy | TargetingRule.TargetIsNotAdjacent, 4, "XG")]
    [InlineData(TargetingRule.TargetIsEnemy | TargetingRule.TargetIsNotAnObject, 1, "E")]
    [InlineData(TargetingRule.TargetIsEnemy | TargetingRule.TargetHas3Tiles, 4, "")]
    [InlineData(TargetingRule.TargetIsFriendly, 2, "F")]
    [InlineData(TargetingRule.TargetIsFriendly | TargetingRule.CasterIsPossibleTarget, 2, "FC")]
    [InlineData(TargetingRule.TargetIsFriendly | TargetingRule.TargetIsHealable, 2, "")]
    [InlineData(TargetingRule.TargetIsFriendly | TargetingRule.TargetIsRepairable, 2, "")]
    [InlineData(TargetingRule.TargetIsEnemy | TargetingRule.TargetIsDisplaceable, 4, "XEG")]
    [InlineData(TargetingRule.TargetIsCaster, 0, "C")]
    [InlineData(TargetingRule.TargetIsCaster, 2, "C")]
    [InlineData(TargetingRule.TargetIsEnemy, 0, "")]
    [InlineData(TargetingRule.CasterIsPossibleTarget, -1, "C")]
    [InlineData(TargetingRule.TargetIsEnemy | TargetingRule.AddCaster, 0, "C")]
    [InlineData(TargetingRule.TargetIsEnemy | TargetingRule.AddCasterIfAtLeastOneTarget, 0, "")]
    [InlineData(TargetingRule.TargetIsEnemy | TargetingRule.AddCasterIfAtLeastOneTarget, 1, "EOC")]
    [InlineData(TargetingRule.TargetIsSummon | TargetingRule.AddCasterIfAtLeastOneFreeTileInRange, 1, "C")]
    [InlineData(TargetingRule.TargetIsTile | TargetingRule.TargetTileIsFree, 1, "35 34 55")]
    [InlineData(TargetingRule.TargetIsTile | TargetingRule.TargetTileHasEnemyUnit, 1, "43 54")]
    [InlineData(TargetingRule.TargetIsTile | TargetingRule.TargetTileIsFreeOrEnemy, 1, "35 34 43 55 54")]
    public void RulesAndRangeChooseTheTargets(TargetingRule rules, int range, string expected) => Assert.Equal(expected, Targets(Options(rules, range)));

    [Theory]
    [InlineData('F', TargetingRule.TargetIsFriendly, false)]
    [InlineData('E', TargetingRule.TargetIsFriendly, true)]
    [InlineData('E', TargetingRule.TargetIsEnemy, false)]
    [InlineData('F', TargetingRule.TargetIsEnemy, true)]
    public void WhatIsForSummonsIsInVainWithoutOneOnTheRightSide(char summon, TargetingRule side, bool isInVain)
    {
        _pieces[summon].Entity.GetComponent<UnitComponent>().Traits.Add(UnitTrait.Summon);
        Assert.Equal(isInVain, Query.IsGuaranteedToHaveNoValidTargetsOnBoard(Caster, Options(TargetingRule.TargetIsSummon | side)));
    }

    [Fact]
    public void TheFirstTargetIsEnoughToKnowThatThereIsOne()
    {
        Assert.Equal("E", Targets(Options(TargetingRule.TargetIsEnemy | TargetingRule.AddCaster), onlySendFirst: true));
        Assert.Equal("C", Targets(Options(TargetingRule.TargetIsEnemy | TargetingRule.AddCaster, range: 0), onlySendFirst: true));
    }

    [Fact]
    public void ABrokenRuleOfTheCasterLeavesNoTargets()
    {
        var options = Options(TargetingRule.TargetIsEnemy | TargetingRule.CasterHasNotMoved | TargetingRule.AddCaster);
        _battle.Start();
        Assert.Equal("EGOC", Targets(options));
        Assert.Equal(TargetingRule.CasterHasNotMoved, Query.GetInvalidCasterReason(Caster, _battle.Tile(3, 4), options).Type);
        Assert.Equal(TargetingRule.AllowNullCasterTile, Query.GetInvalidCasterReason(Caster, (IEntity)null!, Options(TargetingRule.None)).Type);

        Caster.GetComponent<UnitFlagsComponent>().Add(UnitFlag.Moved);
        Assert.Empty(Query.GetValidTargets(Caster, Caster.GetMainTile(_battle.State)!, options, false).TargetsByPosition);
        _battle.State.GetMatchTurn().SetCurrentPlayer(_battle.Player(Battle.Foe).Id);
        Assert.Equal("EGOC", Targets(options));
    }

    [Fact]
    public void ForcedTargetsAreTheOnlyOnesForAttacks()
    {
        _battle.Start();
        Caster.GetComponent<AttackComponent>().OnlyTargets = [_pieces['X'].Id, _pieces['G'].Id, _pieces['E'].Id];
        Assert.Equal("GE", Targets(Options(TargetingRule.TargetIsEnemy)));
        Assert.Equal("EGO", Targets(Options(TargetingRule.TargetIsEnemy | TargetingRule.AllowIgnoreForcedAttackTarget)));
        Assert.Equal("F", Targets(Options(TargetingRule.TargetIsFriendly)));
        Assert.Equal(TargetingRule.TargetIsAllowedForCaster, Reason('O', Options(TargetingRule.TargetIsEnemy)));
    }

    [Fact]
    public void AShieldOfTheOtherSideSwapsWhoMayStrike()
    {
        _battle.Start();
        foreach (char name in "FE") _pieces[name].Entity.GetComponent<ShieldComponent>().Initialize(5);
        Assert.Equal("FGO", Targets(Options(TargetingRule.TargetIsEnemy)));
        Assert.Equal("", Targets(Options(TargetingRule.TargetIsFriendly)));
    }

    [Fact]
    public void HighGroundHidesEnemiesButNotFriends()
    {
        var options = Options(TargetingRule.TargetIsEnemy, range: 4);
        _battle.Start();
        SetElevation(4, 7, 2);
        Assert.Equal("EGO", Targets(options));
        Assert.Equal("XEGO", Targets(new(options, TargetingRule.AllowObscuredTarget)));
        var reason = Assert.IsType<ObscuredTerrainBrokenTargetingRule>(
            Query.GetInvalidTargetReason(Caster, Caster.GetTiles(_battle.State), _pieces['X'].Entity, options));
        Assert.Equal("47", Text(reason.BlockingTiles));
        Assert.Equal("47", Text(Query.GetObscuredTileReasons(Caster, Caster.GetMainTile(_battle.State)!, options)));
        Assert.Contains(_battle.Tile(4, 8), Query.GetAllObscuredTiles(Caster, Caster.GetMainTile(_battle.State)!, options));

        var owner = _pieces['X'].Entity.GetComponent<OwnerComponent>();
        var enemy = owner.PlayerEntityId;
        owner.PlayerEntityId = Caster.GetComponent<OwnerComponent>().PlayerEntityId;
        Assert.Equal("XF", Targets(Options(TargetingRule.TargetIsFriendly, range: 4)));
        owner.PlayerEntityId = enemy;

        Caster.GetComponent<UnitComponent>().Traits.Add(UnitTrait.IndirectFire);
        Assert.Equal("XEGO", Targets(options));
        Caster.GetComponent<UnitComponent>().Traits.Remove(UnitTrait.IndirectFire);

        _battle.Configuration.Targeting.EnableObscuringTerrain = false;
        Assert.Equal("XEGO", Targets(options));
    }

    [Fact]
    public void ReasonsComeInAFixedOrder()
    {
        _battle.Start();
        Assert.Equal(TargetingRule.None, Reason('G', Options(TargetingRule.TargetIsEnemy)));
        Assert.Equal(TargetingRule.TargetIsEnemy, Reason('F', Options(TargetingRule.TargetIsEnemy | TargetingRule.TargetIsSummon)));
        Assert.Equal(TargetingRule.TargetIsInRange, Reason('X', Options(TargetingRule.TargetIsEnemy | TargetingRule.TargetIsSummon)));
        Assert.Equal(TargetingRule.TargetIsSummon, Reason('G', Options(TargetingRule.TargetIsEnemy | TargetingRule.TargetIsSummon)));
        Assert.Equal(TargetingRule.TargetIsMachine, Reason('G', Options(TargetingRule.TargetIsMachine)));

        _pieces['G'].Entity.GetComponent<UnitFlagsComponent>().Add(UnitFlag.Untargetable);
        Assert.Equal(TargetingRule.TargetIsTargetable, Reason('G', Options(TargetingRule.TargetIsEnemy)));
        Assert.Equal(TargetingRule.None, Reason('G', Options(TargetingRule.TargetIsEnemy | TargetingRule.AllowUntargetableTarget)));

        _battle.Tile(4, 3).GetComponent<TileMovementComponent>().WalkableType = WalkableType.Blocking;
        Assert.Equal(TargetingRule.ValidRequest, Reason('E', Options(TargetingRule.TargetIsTile | TargetingRule.TargetTileIsFree)));
        Assert.Equal(TargetingRule.None, Reason('E', Options(TargetingRule.TargetIsTile | TargetingRule.AllowUnwalkableTargetTile)));
    }

    [Fact]
    public void CastingOnOneselfNeedsSomebodyToReach()
    {
        _battle.Start();
        Assert.Equal(TargetingRule.None, Reason('C', Options(TargetingRule.TargetIsEnemy, 1, isSelfCasting: true)));
        Assert.Equal(TargetingRule.AddCasterIfAtLeastOneTarget, Reason('C', Options(TargetingRule.TargetIsSummon, 1, isSelfCasting: true)));
        Assert.Equal(TargetingRule.None, Reason('C', Options(TargetingRule.TargetIsSummon | TargetingRule.AddCaster, 1, isSelfCasting: true)));
        Assert.Same(Caster, Query.GetActualTarget(Options(TargetingRule.TargetIsEnemy, 1, isSelfCasting: true), Caster, _pieces['E'].Entity));
        Assert.Equal("43", Text([Query.GetActualTarget(Options(TargetingRule.TargetIsTile), Caster, _pieces['E'].Entity)!]));
    }

    [Fact]
    public void WeaponsDecideHowFarANormalAttackReaches()
    {
        Add('A', Battle.You, 0, 0, unit => unit.Weapons = [new() { Range = 2, Hits = 1 }, new() { Range = 3, Hits = 1 }]);
        _battle.Start();
        var archer = _pieces['A'].Entity;
        foreach (var unit in new[] { Caster, archer }) unit.GetComponent<ExtraRangeComponent>().Initialize(1);
        Assert.Equal(new(1, true, false), Range(Caster, 4, 4));
        Assert.Equal(new(4, false, false), Range(archer, 0, 0));
        Assert.Equal(new(1, true, false), Range(archer, 4, 7));
        Assert.Equal(new(1, false, true), Query.GetRange(archer, [_battle.Tile(0, 0)], TargetingOptions.AnyTileTargetingOptions));
        Assert.Equal(0, Query.GetRangeValue(archer, [], TargetingOptions.KalnNormalAttackOptions));
        _battle.Run(_battle.DSL.AddEffect(EffectType.ForcedInMelee, _battle.DSL.Direct(new AbilityStateReference(1)), _battle.DSL.Get(archer)), _pieces['A']);
        Assert.Equal(new(1, true, false), Range(archer, 0, 0));

        TargetingQuery.Range Range(IEntity unit, int column, int row) =>
            Query.GetRange(unit, [_battle.Tile(column, row)], TargetingOptions.KalnNormalAttackOptions);
    }
}
