using Engine;
using KalnBattle;
using KalnBattle.Tests;
using KalnClient.Boards;

namespace KalnClient.Tests;

/// <summary>What a player is told of the enemies' next turn, on boards where not everybody finds room.</summary>
public sealed class DangerTests : IDisposable
{
    private readonly World _world = new(new(540, 960));
    private readonly Battle _battle = new();
    private readonly BoardSelection _selection = new();
    private readonly Fake<IKalnGameHud> _hud = Fake<IKalnGameHud>.New();
    private StateMachineActions _actions = null!;
    private readonly Dictionary<char, Piece> _enemies = [];
    private Piece _hero = null!, _hunter = null!;

    public void Dispose() => _world.Dispose();

    /// <summary>
    /// The rows of the board stand behind each other. H is the hero, h another one who kills with a blow, w a weak one, and a digit an enemy who does ten times as much damage hand to hand: those of 7 strike over two tiles, those of 8 shoot, and those of 9 set fire to the ground. L covers three tiles.
    /// S strikes all around himself, P snaps at one, R helps his friends, B stands wounded in a fire, and T has already announced a blow at the hero.
    /// </summary>
    [Theory]
    // One of three has room, and it is the strongest.
    [InlineData("....2.... ...3.1... ......... ......... ####.#### ....H....", "ReachedByMore 1 3 StrikesAtMost_By StrikesForHero 30", "InDanger-COUNT1 30")]
    // Shots need no room.
    [InlineData("....2.... ...8.1... ......... ......... ####.#### ....H....", "ReachedByMore 2 3 StrikesTogether StrikesForHero 100 80", "InDanger 2 100")]
    // Two strike one behind the other, and the third has no room.
    [InlineData("......... ...7.7... ....7.... ###...### ####.#### ####.#### #...H...#", "ReachedByMore 2 3 StrikesTogether StrikesForHero 140 70", "InDanger 2 140")]
    [InlineData("....2.... ...3.1... ......... ......... ......... ....H....", "ReachedByMany 3 StrikesTogether StrikesForHero 60 30", "InDanger 3 60")]
    // Beside a corner there are three tiles.
    [InlineData("H........ ......... ..34..... 12....... .........", "ReachedByMore 3 4 StrikesTogether StrikesForHero 90 40", "InDanger 3 90")]
    // It covers both tiles beside the corner, and does more damage there than two others.
    [InlineData("H##...... ..#...... #.#...... ......... 12L......", "ReachedByMore 2 3 StrikesAtMost_By StrikesForHero 50", "InDanger 2 50")]
    // The same fire burns a hero only once.
    [InlineData("......... ...9.9... ......... ......... ......... ....H....", "ReachedByMany 2 StrikesTogether StrikesForHero 200 110 StrikesLater 20", "InDanger 2 200")]
    // Whoever strikes all around himself reaches nobody behind the one who blocks his way, and the others don't either.
    [InlineData("....2.... ...S.R... ......... ####.#### ####h#### ....H....", "", "")]
    // He would have to kill the one in front first, which all together can do only to a weak one.
    [InlineData("......... ...P..... ......... ####.#### ####h#### ....H....", "ReachedBy", "")]
    [InlineData("......... ...P..... ......... ####.#### ####w#### ....H....", "ReachedBy StrikesAtMost StrikesForHero 60", "InDanger-COUNT1 60")]
    // Nor does one who will hardly outlive the fire on which he stands.
    [InlineData("......... ......... ....B.... ####.#### ####h#### ....H....", "", "")]
    // What was announced is still to come, whoever strikes besides.
    [InlineData("T........ ...5..... ......... ####.#### ......... ....H....", "ReachedByMany 2 StrikesTogether StrikesForHero 90 50 StrikesMayAddUp", "InDanger 2 90")]
    public void OnlyThoseCountWhoFindRoom(string board, string tile, string hero)
    {
        Begin(board);
        Assert.Equal((tile, hero), (Tell(), TellHero()));
    }

    /// <summary>The player is asked before he sends a hero to his death. The blows alone would leave him a little, but the fire does not.</summary>
    [Theory, InlineData(111, true), InlineData(112, false)]
    public void WhoeverCouldBeKilledThereIsNotSentWithoutAQuestion(int health, bool isAsked)
    {
        Begin("......... ...9..... ......... ....1.... ......... ......... ....H....", health);
        _actions.ShowDamagePredictions(_hero.Entity, _battle.Tile(4, 3).GetUnit(_battle.State), _battle.Tile(4, 4));
        Assert.Equal(isAsked ? "BattleHUD_MayDieThere" : null, _selection.Warning);
    }

    /// <summary>The number is kept only as long as nothing changes.</summary>
    [Fact]
    public void WhatHappensChangesTheNumber()
    {
        Begin("...h..... ...3.1... ......... ......... ......... ....H....");
        var before = TellHero();
        _battle.Attack(_hunter, _enemies['3']);
        Assert.Equal(("InDanger 2 40", "InDanger-COUNT1 10"), (before, TellHero()));
    }

    private string Tell() => Simplify(((Func<IEntity, string?>)_hud.Calls.Last(call => call.Operation == "set_TellThreat").Arguments[0]!)(_hero.Entity.GetMainTile(_battle.State)!));

    private string TellHero() => Simplify(_selection.TellThreat!());

    /// <summary>Nobody has a name here.</summary>
    private static string Simplify(string? told) => (told ?? "").Replace("BattleHUD_", "", StringComparison.Ordinal).Replace("  ", " ", StringComparison.Ordinal).Trim();

    private static AbilityConfiguration Blow(int damage)
    {
        AbilityConfiguration numbers = new(AbilityConstantType.nrOfHits, 1);
        numbers.Add(AbilityVariableType.minDmg, [$"{damage}"]);
        numbers.Add(AbilityVariableType.maxDmg, [$"{damage}"]);
        return numbers;
    }

    private void Begin(string board, int health = 200)
    {
        Terms.Start(Diary.Language);
        _battle.Configuration.Tiles.Add(new("Wall", [], WalkableType.Blocking, []));
        _battle.Configuration.Abilities.AddEnvironmentAbility(TriggeredAbilityType.EnvFireTileDamage, new(AbilityConstantType.hpPct, 10));
        _battle.Configuration.Damage.DamageProfiles.Add(DamageProfileType.Flame, new(DamageProfileType.Flame, 0, [DamageTrait.OnFire]));
        _battle.Configuration.Abilities.Add(ActiveAbilityType.ScytheOfDust, Blow(60));
        _battle.Configuration.Abilities.Add(ActiveAbilityType.ProvokingSnap, Blow(10));
        _battle.Configuration.Abilities.Add(ActiveAbilityType.Rejuvenation, Blow(10));
        _battle.Configuration.Abilities.Add(ActiveAbilityType.SolarAtomizer, Blow(40));
        var rows = board.Split(' ');
        for (var row = 0; row < rows.Length; row++)
            for (var column = 0; column < rows[row].Length; column++)
            {
                var sign = rows[row][column];
                if (sign == '#') _battle.Configuration.Board.Tiles[column].Tile[row].TileId = "Wall";
                else if (sign == 'H') _hero = _battle.Add(Battle.You, column, row, unit => unit.Health = health);
                else if (sign == 'L') _battle.Add(Battle.Foe, column, row, unit => (unit.Damage, unit.Movement) = (50, 5), new(column, row + 1), new(column + 1, row + (column % 2)));
                else if (sign is 'S' or 'P' or 'R' or 'T') _enemies[sign] = _battle.Add(Battle.Foe, column, row, unit =>
                {
                    (unit.Damage, unit.Movement) = (60, sign == 'T' ? 0 : 4);
                    unit.ActiveAbilities.Add(sign switch { 'S' => ActiveAbilityType.ScytheOfDust, 'P' => ActiveAbilityType.ProvokingSnap, 'R' => ActiveAbilityType.Rejuvenation, _ => ActiveAbilityType.SolarAtomizer });
                });
                else if (sign == 'B') _enemies[sign] = _battle.Add(Battle.Foe, column, row, unit => (unit.Damage, unit.Movement) = (60, 4));
                else if (sign == 'w') _battle.Add(Battle.You, column, row, unit => unit.Health = 50);
                else if (sign == 'h') _hunter = _battle.Add(Battle.You, column, row, unit => unit.Damage = 1000);
                else if (char.IsAsciiDigit(sign)) _enemies[sign] = _battle.Add(Battle.Foe, column, row, unit =>
                {
                    (unit.Damage, unit.Movement) = (10 * (sign - '0'), 4);
                    if (sign is '7' or '8') unit.Weapons.Add(new() { DamageProfileType = DamageProfileType.Physical, Hits = 1, Range = sign == '7' ? 2 : 3 });
                    if (sign == '9') unit.Weapons[0].DamageProfileType = DamageProfileType.Flame;
                });
            }
        _battle.Start();
        if (_enemies.TryGetValue('B', out var burning))
        {
            burning.Entity.GetComponent<HealthComponent>().RemainingValue = 1;
            _battle.AddEffect(burning.Entity.GetMainTile(_battle.State)!, EffectType.Fire, turns: 4);
        }
        if (_enemies.TryGetValue('T', out var announcing))
            foreach (var (effect, target) in new[] { (EffectType.SolarAtomizer_PendingTarget, _hero.Entity.GetMainTile(_battle.State)!), (EffectType.SolarAtomizer_PendingAttack, announcing.Entity) })
                _battle.Run(_battle.DSL.AddEffect(effect, _battle.DSL.Direct(new AbilityStateReference(1)), _battle.DSL.Owner, _battle.DSL.Get(target), new()), announcing);
        List<TileView> tiles = [.. _battle.State.GetAllTiles().Select(tile => new TileView(
            new(tile.GetCoordinates(), 0, 0, 0, 0, 0), new(new("Tile"), new("Collider"), null, []), new(), Theme.desert, new(), null!, null!) { Id = tile.Id })];
        MatchView match = new(0);
        match.SetCurrentPlayer(_battle.State.GetCurrentPlayerEntityId(), _battle.State.TurnsStartedByCurrentPlayer(), true, false, true);
        var views = Fake<IKalnGameViews>.New().On("HasUnitView", _ => true).On("get_FirstPlayerEntityIdOfHumanOnThisDevice", _ => _battle.Player(Battle.You).Id)
            .On("get_PlayerEntityIdsOfHumansOnThisDevice", _ => (EntityId[])[_battle.Player(Battle.You).Id]).On("GetTileView", arguments => tiles.Find(tile => tile.Id.Equals(arguments[0])))
            .On("GetAllUnitViews", _ => Array.Empty<UnitView>()).On("GetAllMachineViews", _ => Array.Empty<MachineView>());
        var source = Fake<IGameModeSource>.New().On("get_IsDangerZoneAllowed", _ => true).On("get_Options", _ => new GameModeOptions()).Object;
        VisualBattleQuery query = new(_battle.Runner.BattleQuery, _battle.State, new(), match, null!, _battle.Configuration, source, 10, null!, false);
        query.SetBoardSelection(_selection);
        query.SetKalnGameViews(views.Object);
        _actions = new(
            _hud.Object, views.Object, query, _battle.State, _battle.Runner, new SceneObject("Camera").Add<CameraMovement>(), _selection, match, _battle.Configuration, null, null, null!,
            Fake<IFlyoutManager>.New().Object, new(null!, null!, null!), source, null!, new(), null!);
        _actions.Enable();
        _actions.EnablePlayerZoneOfTerror();
        _actions.SelectUnit(_hero.Entity);
    }
}
