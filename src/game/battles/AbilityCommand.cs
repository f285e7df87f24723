using Draw;
using Engine;
using KalnBattle;
using KalnBattle.AI;
using KalnClient;
using KalnCore;
using KalnMeta;

namespace Kaln;

/// <summary>
/// One ability, to look at how it is shown: as its row tells, or, where the options say who stands where, as soon as somebody is in reach. A passive one without
/// a row shows itself when its time comes, with the computer at both sides.
/// </summary>
public sealed class AbilityCommand : WindowCommand
{
    private const int HeroLevel = 1, Lasting = 45, FewSeeds = 20, MostSeeds = 150, LongestWait = 12_000, GroundTurns = 3, MuchHealth = 50, UsualHealth = 50, Pause = 15;
    private const string Anybody = "grukksNpc2GrukkBoy", Friend = "mirelAmarielle", FilmEnding = "_video";

    /// <summary>Traits that are seen by themselves.</summary>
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

    /// <summary>None when the options ask for another arrangement.</summary>
    private AbilityRow? _row;

    private bool _hasBegun = true, _isFilm;
    private ActiveAbilityType? _active, _prepared;
    private TriggeredAbilityType _passive;

    /// <summary>By which the unit has the ability, if not by itself: some weapons come with another ability.</summary>
    private TriggeredAbilityType? _bringer;

    /// <summary>Lies on the board, and does it when somebody steps there.</summary>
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

    /// <summary>Numbers and lists would count as names, too.</summary>
    private static bool IsNamed<T>(string name, out T known) where T : struct, Enum => Enum.TryParse(name, true, out known) && Array.Exists(Enum.GetNames<T>(), it => it.Equals(name, StringComparison.OrdinalIgnoreCase));

    /// <summary>Some abilities have an effect of the same name.</summary>
    private static bool IsEffect(string name, out EffectType effect) =>
        IsNamed(name, out effect) && !IsNamed(name, out ActiveAbilityType _) && !IsNamed(name, out TriggeredAbilityType _);

    /// <summary>Who has what, among those who can stand on a board.</summary>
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
            // Its numbers would be missing.
            if (_bringer is null) throw new CommandException($"nobody has the ability '{Ability}'");
        }
        // What goes off later comes from an ability whose name it begins with.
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

    /// <summary>Belongs to nobody who stands there.</summary>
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
                // It has to live until its time comes.
                unit.Health *= MuchHealth;
                continue;
            }
            unit.Health *= Math.Max(1, Health);
            // What lies there would stand up.
            if (unit.Movement > 0) unit.Movement = 9;
            if (Crowd) unit.RemainingHealth = unit.Health * 2 / 3;
            unit.ActiveAbilities = id == By && _bringer is null && (_active ?? _prepared) is { } ability ? [ability] : [];
            // Nothing else is to be seen beside it.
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

    /// <summary>Only those who are placed as a boss cover several tiles.</summary>
    private void MakeBig(PredefinedAbilityUnit unit)
    {
        var tiles = Tiles == 3 ? _three : _seven;
        (unit.IsBoss, unit.Col, unit.Row) = (true, tiles[0].Column, tiles[0].Row);
        unit.OtherFeetPositions = [.. tiles.Skip(1).Select(tile => new PredefinedUnitPosition { Col = tile.Column, Row = tile.Row })];
    }

    /// <summary>The first row in which it comes up.</summary>
    private AbilityRow FindCause(EffectType effect)
    {
        var cause = _rows.AsParallel().AsOrdered().FirstOrDefault(it => it.Brings(effect, _content)) ?? throw new CommandException($"nobody causes the effect '{effect}' in any row");
        Console.WriteLine($"{effect} comes with {cause.Ability}");
        return cause;
    }

    /// <summary>Battles in which it comes late, or never, are not worth the wait. What needs others of a certain kind is looked for among all.</summary>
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

    /// <summary>What an effect does later goes by its name, such as Bleeding for BleedingDamage.</summary>
    private bool IsOfAbility(string? name) => name is not null && (name == Ability || name == Ability + "Attack" || name + "Damage" == Ability || name.StartsWith(Ability + "_", StringComparison.Ordinal));

    private sealed class Repeated(Func<BattleConfiguration> create) : IBattleSource
    {
        public BattleConfiguration Create(int seed) => create();
    }

    /// <summary>After how many steps of the battle the ability does something.</summary>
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
        // They go on, since the next step waits for them.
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
            // Whoever stands closest to others shows most.
            var query = runner.BattleQuery;
            var uses = query.GetCurrentAndMovablePositionsFor(caster).SelectMany(position => query.GetValidTargets(caster, position, ability).AllTargets.Select(target => (position, target)));
            // The others come closer first.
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

    /// <summary>One step after the other, each when all before it has been seen.</summary>
    private void ShowRow(World world, AbilityRow row)
    {
        foreach (var unit in row.Test.PredefinedUnits) unit.Health = Health * UsualHealth;
        var shownBattle = row.CreateBattle(_content);
        // What else its owner is good at, or suffers, would be taken for the ability.
        var asked = row.Test.PredefinedUnits.SelectMany(unit => unit.Traits).ToHashSet();
        foreach (var unit in shownBattle.Units) unit.Traits = [.. unit.Traits.Where(trait => asked.Contains(trait) || Array.IndexOf(_showing, trait) < 0)];
        var view = BattleScene.Open(shownBattle, AbilityRow.Seed, speed: 1, autoPlay: false, tellsTurns: false);
        var (next, wait, shown, goesOn) = (0, Pause, Frames, 0f);
        TestBattle? battle = null;
        List<TestBattleAction> steps = [.. row.Test.Actions];
        // What it does as soon as somebody is there says less than what comes of the steps.
        _hasBegun = false;
        ShowWhenItHappens(world);
        if (steps.Count == 0) Begin();
        world.FrameEnded += () =>
        {
            if (view.Runner is not { } runner || runner.Match.GetState() is not { } state || !state.IsMatchRunning() || !view.GameViews.IsUpToDate || Clock.Now < goesOn || wait-- > 0) return;
            // What was only prepared would seem to belong to the ability.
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
                // Nobody falls for no reason where an enemy can strike him.
                var victim = steps[next].To;
                steps.RemoveAt(next);
                steps.InsertRange(next, [new() { Type = TestBattleActionType.SetHealth, UnitAt = victim, Points = 1 }, new() { Type = TestBattleActionType.Attack, From = killer, To = victim }]);
            }
            var step = steps[next++];
            _hasBegun = true;
            if (next == steps.Count || row.IsUse(step)) Begin();
            var alive = state.GetPool(EntityPool.AliveUnits).Count();
            battle.Run(step, view.GameViews);
            // Whoever has fallen lies there for a while.
            (goesOn, wait) = step.Type == TestBattleActionType.Wait ? (Clock.Now + step.Seconds, 0) : (0, state.GetPool(EntityPool.AliveUnits).Count() < alive ? Lasting : Pause);
        };

        // What is only felt, such as more strength, has nothing that could be waited for.
        void Begin()
        {
            if (!IsWaiting) return;
            var isUse = Ability != "-" && next > 0 && row.IsUse(steps[next - 1]);
            Console.WriteLine($"frame {Clock.Frame}: {(isUse ? $"this is the step with {Ability}" : $"{(Ability == "-" ? "no ability" : $"nobody uses {Ability} by itself")}; this is the last step")}");
            (IsWaiting, Frames) = (false, Clock.Frame + shown);
        }
    }

    /// <summary>Some abilities wait for a blow that tears somebody apart, which no ordinary one does.</summary>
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

    /// <summary>Whoever is there first goes to what lies on the board.</summary>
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

    /// <summary>Tells when it is shown, which is often long after the simulation got there. Captures begin then: frames before it are not drawn.</summary>
    private void ShowWhenItHappens(World world)
    {
        HashSet<AbilityVisualsBase> told = [];
        var shown = Frames;
        if (Capture is not null) (IsWaiting, Frames) = (true, LongestWait);
        world.FrameEnded += () =>
        {
            // Those of effects and of the board are on no unit.
            foreach (var visuals in SceneObject.FindAll<AbilityVisualsBase>())
            {
                // Some change the attack of their unit, which has their name then.
                if (!visuals.IsExecuting() || !IsOfAbility(visuals.RootGroup.Source) || !told.Add(visuals)) continue;
                Console.WriteLine($"frame {Clock.Frame}: {visuals.Caster?.UnitId ?? "the board"} uses {Ability}");
                if (IsWaiting && _hasBegun) (IsWaiting, Frames) = (false, Clock.Frame + shown);
            }
        };
    }
}
