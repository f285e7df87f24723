using Draw;
using Engine;
using KalnBattle;
using KalnBattle.AI;
using KalnClient;
using KalnCore;
using KalnMeta;

namespace Kaln;

/// <summary>
/// Shows one ability: as its test row says or, when the options tell who stands where, as soon as a target is in reach. For a passive ability without a row the computer plays both sides until it happens.
/// </summary>
public sealed class AbilityCommand : WindowCommand
{
    private const int HeroLevel = 1, Lasting = 45, FewSeeds = 20, MostSeeds = 150, LongestWait = 12_000, GroundTurns = 3, MuchHealth = 50, UsualHealth = 50, Pause = 15;
    private const string Anybody = "grukksNpc2GrukkBoy", Friend = "mirelAmarielle", FilmEnding = "_video";

    /// <summary>Traits that can be seen on a unit without any action.</summary>
    private static readonly UnitTrait[] _showing =
    [
        UnitTrait.ActOfFaith, UnitTrait.BeastRuckla, UnitTrait.BlessingsOfVarnak, UnitTrait.BulwarkArmour, UnitTrait.BurnedByLight, UnitTrait.Camouflage, UnitTrait.ContagionsOfOshpel, UnitTrait.CrushingStrike,
        UnitTrait.DeathToTheFalseSovereign, UnitTrait.Diminutive, UnitTrait.Emplacement, UnitTrait.Explodes, UnitTrait.FatalLandingTrait, UnitTrait.FinalJustice, UnitTrait.GetStuckIn, UnitTrait.MagicResistance,
        UnitTrait.MendingMetal,
        UnitTrait.Mossvek, UnitTrait.NightVision, UnitTrait.Parry, UnitTrait.Pokka, UnitTrait.Polearm, UnitTrait.PutridExplosion, UnitTrait.RapidAssault, UnitTrait.ShadowInTheVoid, UnitTrait.Sturdy,
        UnitTrait.SuppressiveFire, UnitTrait.Terrifying,
    ];

    private static readonly (int Column, int Row)[] _crowd = [(3, 5), (2, 5), (4, 5), (3, 6), (3, 4), (2, 3)], _own = [(3, 2), (4, 3)],
        _three = [(3, 2), (3, 3), (2, 2)], _seven = [(3, 2), (3, 3), (3, 1), (2, 1), (2, 2), (4, 1), (4, 2)];

    public override string Name => "ability";
    public override string Help => "shows one ability, active or passive, or an effect, from its first frame on: the way that it is tested, unless an option asks for another";
    [Argument("such as PlagueWind; several, with commas between, are shown one after the other", "NAME")] public string Ability { get; set; } = "Heal";
    [Option("who uses it", "UNIT")] public string? By { get; set; }
    [Option("on a board of the content, counted from 1", "N")] public int? Board { get; set; }

    [Option("the turn in which it is used", "N")] public int Turn { get; set; } = 1;
    [Option("how many times their usual health the units have; 1 lets them die", "N")] public int Health { get; set; } = 20;

    [Option("the others stand close together, and all are wounded: for what reaches many, and for what heals", "")] public bool Crowd { get; set; }

    [Option("from as far away as it can")] public bool Far { get; set; }
    [Option("how many tiles whoever uses it covers: some abilities belong to those with 3 or 7", "N")] public int Tiles { get; set; } = 1;
    [Option("what lies on the ground, such as Fire", "EFFECT")] public string? Ground { get; set; }

    [Option("as the computer comes to use it, in a battle among others: for what needs a certain situation")] public bool Played { get; set; }

    [Option("begins anew when it is over, until the window is closed")] public bool Again { get; set; }

    [Option("without its name over whoever uses it: is it known by its look?")] public bool Unnamed { get; set; }

    [Option("without words and numbers over the units, as for a film")] public bool Film { get; set; }

    private ContentBattleSource _source = null!;
    private TestBattleContent _content = null!;
    private List<AbilityRow> _rows = null!;

    /// <summary>The test row that is shown; none when the options ask for another arrangement.</summary>
    private AbilityRow? _row;

    private bool _hasBegun = true, _isFilm;
    private ActiveAbilityType? _active, _prepared;
    private TriggeredAbilityType _passive;

    /// <summary>The ability that brings the one to be shown: some weapons come with a further ability.</summary>
    private TriggeredAbilityType? _bringer;

    /// <summary>The power-up that brings the ability when a unit steps on it.</summary>
    private string? _found;

    public override int Run()
    {
        _source = new(HeroLevel);
        _content = new(_source.Content);
        _rows = AbilityRow.ReadAll(Path.Combine(Folders.Content, "testing", "abilities"), _content.FindOwner, Console.Error.WriteLine);
        var (by, frames, capture, status) = (By, Frames, Capture, 0);
        var units = _source.Content.Config.units;
        if (by is not null && !units.lineup.ContainsKey(by) && !units.npc.ContainsKey(by)) throw new CommandException($"there is no unit '{by}'");
        if (Tiles is not (1 or 3 or 7)) throw new CommandException($"--tiles takes 1, 3 or 7, not {Tiles}");
        if (Board > new ContentBattles(_source.Content).Boards.Count) throw new CommandException($"the content has {new ContentBattles(_source.Content).Boards.Count} boards");
        var names = Ability.Split(',');
        foreach (var name in names)
        {
            (Ability, By, Frames, IsWaiting, _hasBegun, _active, _prepared, _passive, _bringer, _found) = (name, by, frames, false, true, null, null, default, null, null);
            _isFilm = Film || name.EndsWith(FilmEnding, StringComparison.OrdinalIgnoreCase);
            if (capture is not null && names.Length > 1) Capture = $"{Path.ChangeExtension(capture, null)}-{name}.png";
            try
            {
                if (IsEffect(name, out var effect) && !_rows.Exists(it => it.Ability.Equals(name, StringComparison.OrdinalIgnoreCase))) Ability = FindCause(effect).Ability;
                _row = Crowd || Far || Played || Turn > 1 || Tiles > 1 || Ground is not null || Board is not null ? null
                    : AbilityRow.Find(_rows, Ability);
                if (_row is null) FindOwner();
                else Ability = _row.Ability;
                if (_row is not null && by is not null) (_row.User.UnitId, _row.User.TakeStatsFromConfig) = (by, true);
                status |= base.Run();
                if (IsWaiting) throw new CommandException($"nobody has used '{name}' in {LongestWait} frames");
            }
            catch (CommandException e) when (names.Length > 1)
            {
                Console.WriteLine($"{name}: {e.Message}");
                status = 1;
            }
        }
        return status;
    }

    /// <summary>Whether a text is a member's name. TryParse alone would also accept numbers and lists.</summary>
    private static bool IsNamed<T>(string name, out T known) where T : struct, Enum => Enum.TryParse(name, true, out known) && Array.Exists(Enum.GetNames<T>(), it => it.Equals(name, StringComparison.OrdinalIgnoreCase));

    /// <summary>Whether the name means an effect; abilities of the same name come first.</summary>
    private static bool IsEffect(string name, out EffectType effect) =>
        IsNamed(name, out effect) && !IsNamed(name, out ActiveAbilityType _) && !IsNamed(name, out TriggeredAbilityType _);

    /// <summary>Finds the unit that shows the ability, among those that can stand on a board.</summary>
    private void FindOwner()
    {
        var units = _source.Content.Config.units;
        Dictionary<string, string> owners = [], others = [];
        foreach (var id in new ContentBattles(_source.Content).Fighters) AddTo(owners, id, units.lineup.TryGetValue(id, out var hero) ? hero : units.npc[id]);
        foreach (var (id, unit) in units.npc) AddTo(others, id, unit);
        if (!IsNamed(Ability, out ActiveAbilityType known) && !IsNamed(Ability, out _passive)) throw new CommandException(TestScenes.Find(Ability) == null ? $"there is no ability or effect '{Ability}'" : $"'{Ability}' is shown by ./play gallery {Ability}");
        if (IsNamed(Ability, out known)) (_active, Ability) = (known, known.ToString());
        else Ability = (_passive = Enum.Parse<TriggeredAbilityType>(Ability, true)).ToString();
        if (owners.TryGetValue(Ability, out var owner)) By ??= owner;
        else if (_active is { } weapon)
        {
            foreach (var (name, unit) in owners)
            {
                if (!Enum.TryParse(name, out TriggeredAbilityType with) || StaticBattleRules.TriggeredAbility.GetCustomNormalAttack(with) != weapon) continue;
                (_bringer, By) = (with, By ?? unit);
                break;
            }
            // Without a unit that has the ability its values are unknown.
            if (_bringer is null) throw new CommandException($"nobody has the ability '{Ability}'");
        }
        // Later parts of an ability, such as an explosion, begin with the ability's name.
        else if (owners.Keys.Where(name => Ability.StartsWith(name, StringComparison.Ordinal) && Enum.TryParse(name, out ActiveAbilityType _)).MaxBy(name => name.Length) is { } first)
            (_prepared, By) = (Enum.Parse<ActiveAbilityType>(first), By ?? owners[first]);
        else if (!others.TryGetValue(Ability, out _found) && _active is null)
        {
            var fighters = new ContentBattles(_source.Content).Fighters;
            By ??= fighters.FirstOrDefault(id => (units.lineup.TryGetValue(id, out var hero) ? hero.traits : units.npc[id].traits)?.Exists(trait => StaticBattleRules.Trait.GetTriggeredAbility(trait) == _passive) == true);
        }
        By ??= Anybody;

        static void AddTo(Dictionary<string, string> all, string id, BaseUnitConfigDto unit)
        {
            foreach (var name in (unit.activeAbilities ?? []).Concat(unit.passiveAbilities ?? [])) all.TryAdd(name, id);
        }
    }

    /// <summary>Whether the ability belongs to the board and to no unit.</summary>
    private bool IsOfBoard => _active is null && StaticBattleRules.TriggeredAbility.IsEnvironmentAbility(_passive);

    private BattleConfiguration CreateBattle(PlayerType player)
    {
        List<string> enemies = ["ferrantDrevanus", "vethruCorruskar", "vethruMorbicant", "vethruSkelmoth", "mirelVindrel"];
        if (_found is not null) enemies.Add(_found);
        ContentBattles battles = new(_source.Content);
        AbilityTestConfiguration test = new() { Board = _source.Content.Boards.Find(board => board.Id == battles.Boards[((Board ?? 1) - 1) % battles.Boards.Count]) };
        Place([By!, Friend], TeamWithPlayerIndex.Team1Player1, _own);
        Place(enemies, TeamWithPlayerIndex.Team2Player1, _crowd);
        if (Tiles > 1) MakeBig(test.PredefinedUnits[0]);
        if (IsOfBoard) test.Options.EnvironmentAbility = _passive;
        var battle = TestBattle.CreateConfiguration(test, _content);
        foreach (var side in battle.Player.Players.Values) side.PlayerType = side.TeamId == TeamId.Team1_Default ? player : PlayerType.AI;
        foreach (var unit in battle.Units)
        {
            var id = UnitNamingConventions.GetUnitIdWithoutLevel(unit.Id);
            if (id == _found)
            {
                // The unit gets more health, so that it lives until the ability happens.
                unit.Health *= MuchHealth;
                continue;
            }
            unit.Health *= Math.Max(1, Health);
            // Objects without movement keep it: they would otherwise walk.
            if (unit.Movement > 0) unit.Movement = 9;
            if (Crowd) unit.RemainingHealth = unit.Health * 2 / 3;
            unit.ActiveAbilities = id == By && _bringer is null && (_active ?? _prepared) is { } ability ? [ability] : [];
            // The unit gets only the ability to be shown, and others none, so that nothing else is seen.
            if (id == By) unit.PassiveAbilities = _bringer is { } with ? [with] : _active is null && _prepared is null && _found is null ? [_passive] : [];
            else if (_active is null && unit.Movement > 0) unit.PassiveAbilities = [];
        }
        if (Ground is null) return battle;
        var effect = IsNamed(Ground, out EffectType known) ? known : throw new CommandException($"there is no effect '{Ground}'");
        foreach (var set in battle.Board.SpawnPointSets)
            for (var row = 2; row < 6; row++)
                for (var column = 2; column < 5; column++) set.TileEffectSpawnPoints.Add(new() { Column = column, Row = row, EffectType = effect, Turns = GroundTurns });
        return battle;

        void Place(IEnumerable<string> units, TeamWithPlayerIndex side, IEnumerable<(int Column, int Row)> crowd)
        {
            var places = Crowd ? crowd : [.. test.Board!.SpawnPointSets[0].SpawnPointGroups.Find(group => group.TeamWithPlayerIndex == side)!.SpawnPoints.Select(point => (point.Column, point.Row)), .. crowd];
            foreach (var (id, place) in units.Zip(places)) test.PredefinedUnits.Add(new() { UnitId = id, TeamPlayerIndex = side, TakeStatsFromConfig = true, Col = place.Column, Row = place.Row });
        }
    }

    /// <summary>Makes a unit cover several tiles, which only works for units that are placed as a boss.</summary>
    private void MakeBig(PredefinedAbilityUnit unit)
    {
        var tiles = Tiles == 3 ? _three : _seven;
        (unit.IsBoss, unit.Col, unit.Row) = (true, tiles[0].Column, tiles[0].Row);
        unit.OtherFeetPositions = [.. tiles.Skip(1).Select(tile => new PredefinedUnitPosition { Col = tile.Column, Row = tile.Row })];
    }

    /// <summary>Finds the first test row in which the effect appears.</summary>
    private AbilityRow FindCause(EffectType effect)
    {
        var cause = _rows.AsParallel().AsOrdered().FirstOrDefault(it => it.Brings(effect, _content)) ?? throw new CommandException($"nobody causes the effect '{effect}' in any row");
        Console.WriteLine($"{effect} comes with {cause.Ability}");
        return cause;
    }

    /// <summary>Finds a battle in which the ability happens soon: first among few battles of two teams, then, for abilities that need units of a certain kind, among battles of all units.</summary>
    private (IBattleSource Battles, int Seed) FindBattle()
    {
        foreach (var (battles, count) in new (IBattleSource, int)[] { (new Repeated(() => CreateBattle(PlayerType.AI)), Played ? 0 : FewSeeds),
            (new MixedBattleSource(HeroLevel, always: _found is null ? By : null), MostSeeds) })
        {
            var (best, soonest) = (0, int.MaxValue);
            for (var seed = 1; seed <= count; seed++)
            {
                FirstTime first = new(IsOfAbility);
                HeadlessBattle.Play(battles, seed, verify: false, listener: first);
                if (first.Steps is { } steps && steps < soonest) (best, soonest) = (seed, steps);
            }
            if (best > 0) return (battles, best);
        }
        throw new CommandException($"it never came in {MostSeeds} battles");
    }

    /// <summary>Whether a source in the battle belongs to the ability. Later parts of an effect have longer names, such as BleedingDamage for Bleeding.</summary>
    private bool IsOfAbility(string? name) => name is not null && (name == Ability || name == Ability + "Attack" || name + "Damage" == Ability || name.StartsWith(Ability + "_", StringComparison.Ordinal));

    private sealed class Repeated(Func<BattleConfiguration> create) : IBattleSource
    {
        public BattleConfiguration Create(int seed) => create();
    }

    /// <summary>Finds after how many steps of a battle the ability first does something.</summary>
    private sealed class FirstTime(Func<string?, bool> isIt) : IStreamListener
    {
        private readonly Stack<bool> _open = [];
        private int _count;

        public int? Steps { get; private set; }

        public void StartGroup(GroupType groupType, EntityId entityId, string? sourceId, EntityId? initialTarget) => _open.Push(_open.TryPeek(out var within) && within || isIt(sourceId));
        public void FinishGroup() => _open.Pop();

        public void Action(StepType actionType, EntityId entityId, OrderedDictionary<TagKey, int> tags)
        {
            _count++;
            if (_open.TryPeek(out var within) && within) Steps ??= _count;
        }
    }

    protected override void Open(World world)
    {
        Show(world);
        if (Globals.Get()?.menuSystems.FlyoutManager is not FlyoutManager flyouts) return;
        flyouts.NamesAbilities = !Unnamed;
        // The numbers are hidden but go on running, because the next step waits for them.
        if (_isFilm) foreach (var canvas in flyouts.GetInChildren<Canvas>(true)) canvas.Enabled = false;
    }

    private void Show(World world)
    {
        if (_row is not null)
        {
            ShowRow(world, _row);
            return;
        }
        if (Played || _active is not { } ability)
        {
            var isSteppedOn = _found is not null && _source.Content.Config.units.npc[_found].traits?.Contains(UnitTrait.Steppable) == true;
            var (battles, seed) = isSteppedOn ? (new Repeated(() => CreateBattle(PlayerType.Human)), 1) : FindBattle();
            var battle = BattleScene.Open(battles.Create(seed), seed, speed: 1, autoPlay: false, tellsTurns: false);
            ShowWhenItHappens(world);
            if (isSteppedOn) StepOn(world, battle);
            return;
        }
        var view = BattleScene.Open(CreateBattle(PlayerType.Human), 1, speed: 1, autoPlay: false, tellsTurns: false);
        var (used, wait, turns, shown) = (0, 0, 0, Frames);
        if (Capture is not null) (IsWaiting, Frames) = (true, LongestWait);
        world.FrameEnded += () =>
        {
            if (view.Runner is not { } runner || runner.Match.GetState() is not { } state || !state.IsMatchRunning() || --wait > 0) return;
            var own = state.GetPlayers().First().Id;
            if (used > 0 || state.GetCurrentPlayerEntityId() != own) return;
            var caster = state.Get(state.Get(own)!.GetPlayerComponent()!.CurrentlyOwnedUnitIds)
                .FirstOrDefault(unit => !unit.IsDead(state) && unit.GetComponent<ActiveAbilityComponent>().Abilities.Any(a => a.AbilityName == ability));
            if (caster is null) return;
            // Chooses the place and target where most other units stand close.
            var query = runner.BattleQuery;
            var uses = query.GetCurrentAndMovablePositionsFor(caster).SelectMany(position => query.GetValidTargets(caster, position, ability).AllTargets.Select(target => (position, target)));
            // In the first rounds the other units only come closer.
            if (Turn > ++turns)
            {
                runner.Apply(new EndTurnMessage());
                wait = Lasting;
                return;
            }
            if (uses.OrderByDescending(use => query.GetAdjacentUnits(use.target).Count).ThenByDescending(use => Far ? query.GetDistance(use.position.Tiles!, use.target.GetTiles(state)) : 0)
                .Select(use => ((UnitPosition, IEntity)?)use).FirstOrDefault() is ({ } place, { } aim))
            {
                Console.WriteLine($"frame {Clock.Frame}: {By} uses {ability}");
                if (IsWaiting) (IsWaiting, Frames) = (false, Clock.Frame + shown);
                foreach (var message in InputBuilder.GenerateInputMessagesFromUnitAction(new(place, aim, ability), caster, caster.GetUnitPosition(state), skipFlags: false)) runner.Apply(message);
                used++;
                return;
            }
            view.GameViews.RunComputerActionsNow();
            wait = Lasting;
        };
    }

    /// <summary>Shows the steps of a test row, each when the one before it has been seen.</summary>
    private void ShowRow(World world, AbilityRow row)
    {
        foreach (var unit in row.Test.PredefinedUnits) unit.Health = Health * UsualHealth;
        var shownBattle = row.CreateBattle(_content);
        // Traits that only make units stronger or weaker are left out: their effects would be taken for the ability.
        var asked = row.Test.PredefinedUnits.SelectMany(unit => unit.Traits).ToHashSet();
        foreach (var unit in shownBattle.Units) unit.Traits = [.. unit.Traits.Where(trait => asked.Contains(trait) || Array.IndexOf(_showing, trait) < 0)];
        var view = BattleScene.Open(shownBattle, AbilityRow.Seed, speed: 1, autoPlay: false, tellsTurns: false);
        var (next, wait, shown, goesOn) = (0, Pause, Frames, 0f);
        TestBattle? battle = null;
        List<TestBattleAction> steps = [.. row.Test.Actions];
        // Pictures begin with the first step, not with what the ability does as soon as the unit is there.
        _hasBegun = false;
        ShowWhenItHappens(world);
        if (steps.Count == 0) Begin();
        world.FrameEnded += () =>
        {
            if (view.Runner is not { } runner || runner.Match.GetState() is not { } state || !state.IsMatchRunning() || !view.GameViews.IsUpToDate || Clock.Now < goesOn || wait-- > 0) return;
            // The next step waits until the damage numbers of the last one are gone; they would seem to belong to the ability.
            if (next > 0 && Globals.Get()?.menuSystems.FlyoutManager is FlyoutManager { IsShowingDamage: true }) return;
            if (next < steps.Count && steps[next].Type == TestBattleActionType.RepeatAll) next = 1;
            if (next == steps.Count || steps[next].Type == TestBattleActionType.RestartBattle)
            {
                if (next == steps.Count && !Again) return;
                view.RestartLastBattle();
                (next, wait, battle) = (0, Lasting, null);
                return;
            }
            if (FindKiller(runner, battle ??= new(runner, row.Test), steps[next]) is { } killer)
            {
                // A step that kills a unit is replaced by a blow, where an enemy can strike it.
                var victim = steps[next].To;
                steps.RemoveAt(next);
                steps.InsertRange(next, [new() { Type = TestBattleActionType.SetHealth, UnitAt = victim, Points = 1 }, new() { Type = TestBattleActionType.Attack, From = killer, To = victim }]);
            }
            var step = steps[next++];
            _hasBegun = true;
            if (next == steps.Count || row.IsUse(step)) Begin();
            var alive = state.GetPool(EntityPool.AliveUnits).Count();
            battle.Run(step, view.GameViews);
            // After a death there is a longer pause, so that the fallen unit can be seen.
            (goesOn, wait) = step.Type == TestBattleActionType.Wait ? (Clock.Now + step.Seconds, 0) : (0, state.GetPool(EntityPool.AliveUnits).Count() < alive ? Lasting : Pause);
        };

        // Called when nothing can be seen of the ability, as with more strength: pictures then begin without waiting.
        void Begin()
        {
            if (!IsWaiting) return;
            var isUse = Ability != "-" && next > 0 && row.IsUse(steps[next - 1]);
            Console.WriteLine($"frame {Clock.Frame}: {(isUse ? $"this is the step with {Ability}" : $"{(Ability == "-" ? "no ability" : $"nobody uses {Ability} by itself")}; this is the last step")}");
            (IsWaiting, Frames) = (false, Clock.Frame + shown);
        }
    }

    /// <summary>Finds an enemy who can strike the victim. Abilities that need an especially strong blow keep their own step.</summary>
    private TestBattleActionTile? FindKiller(KalnRunner runner, TestBattle battle, TestBattleAction step)
    {
        if (step.Type != TestBattleActionType.Kill || Ability.Contains("Overkill", StringComparison.Ordinal) || battle.GetUnitAt(step.To!) is not { } victim) return null;
        foreach (var enemy in runner.BattleQuery.GetAdjacentEnemies(victim, victim))
        {
            var place = enemy.GetTiles(runner.Match.GetState())[0].GetCoordinates();
            return new() { Col = place.Column, Row = place.Row };
        }
        return null;
    }

    /// <summary>Moves the unit that is nearest to a power-up onto it.</summary>
    private void StepOn(World world, KalnMainView view)
    {
        var isDone = false;
        world.FrameEnded += () =>
        {
            if (isDone || view.Runner is not { } runner || runner.Match.GetState() is not { } state || !state.IsMatchRunning()) return;
            var own = state.Get(state.GetPlayers().First().Id)!;
            if (state.GetCurrentPlayerEntityId() != own.Id) return;
            isDone = true;
            var unit = state.Get(own.GetPlayerComponent()!.CurrentlyOwnedUnitIds).First();
            var thing = state.GetPool(EntityPool.AliveUnits).First(other => UnitNamingConventions.GetUnitIdWithoutLevel(other.GetUnitId()) == _found);
            var place = thing.GetTiles(state)[0].GetCoordinates();
            runner.Apply(new MoveUnitMessage(unit.Id, [new(place.Column, place.Row)], false));
        };
    }

    /// <summary>Reports when the ability is shown, which is often long after the simulation got there. Pictures begin at that frame.</summary>
    private void ShowWhenItHappens(World world)
    {
        HashSet<AbilityVisualsBase> told = [];
        var shown = Frames;
        if (Capture is not null) (IsWaiting, Frames) = (true, LongestWait);
        world.FrameEnded += () =>
        {
            // Abilities of effects and of the board have their visuals on no unit, so all are looked at.
            foreach (var visuals in SceneObject.FindAll<AbilityVisualsBase>())
            {
                // Some abilities change their owner's attack; the attack then carries their name.
                if (!visuals.IsExecuting() || !IsOfAbility(visuals.RootGroup.Source) || !told.Add(visuals)) continue;
                Console.WriteLine($"frame {Clock.Frame}: {visuals.Caster?.UnitId ?? "the board"} uses {Ability}");
                if (IsWaiting && _hasBegun) (IsWaiting, Frames) = (false, Clock.Frame + shown);
            }
        };
    }
}
