using Draw;
using Engine;
using KalnBattle;
using KalnBattle.AI;
using KalnClient;
using KalnMeta;

namespace Kaln;

/// <summary>One unit uses one ability, as soon as somebody is in reach: to look at how it is shown. A passive one shows itself when its time comes, with the computer at both sides.</summary>
public sealed class AbilityCommand : WindowCommand
{
    const int HeroLevel = 1, Lasting = 45, MostBattles = 200, LongestWait = 12_000;
    static readonly (int Column, int Row)[] _crowd = [(3, 5), (2, 5), (4, 5), (3, 6), (3, 4)];

    public override string Name => "ability";
    public override string Help => "shows one ability, active or passive, or an effect, from its first frame on";
    [Argument("such as PlagueWind", "NAME")] public string Ability { get; set; } = "Heal";
    [Option("who uses it", "UNIT")] public string? By { get; set; }
    [Option("the battle's place in the first campaign", "N")] public int Board { get; set; } = 1;

    [Option("the turn in which it is used", "N")] public int Turn { get; set; } = 1;
    [Option("how many times their usual health the units have; 1 lets them die", "N")] public int Health { get; set; } = 20;

    [Option("the others stand close together, for what reaches many")] public bool Crowd { get; set; }

    [Option("from as far away as it can")] public bool Far { get; set; }

    ActiveAbilityType? active, prepared;
    TriggeredAbilityType passive;
    BattleConfiguration battle = null!;

    public override int Run()
    {
        var source = new ContentBattleSource(HeroLevel);
        // Who has what, among those who can stand on a board.
        var units = source.Content.Config.units;
        Dictionary<string, string> owners = [];
        foreach (var id in new ContentBattles(source.Content).Fighters)
        {
            var (actives, passives) = units.lineup.TryGetValue(id, out var hero) ? (hero.activeAbilities, hero.passiveAbilities) : units.npc.TryGetValue(id, out var enemy) ? (enemy.activeAbilities, enemy.passiveAbilities) : default;
            foreach (var name in (actives ?? []).Concat(passives ?? [])) owners.TryAdd(name, id);
        }
        if (!Enum.TryParse(Ability, true, out ActiveAbilityType found) && !Enum.TryParse(Ability, true, out passive))
            Ability = Enum.TryParse(Ability, true, out EffectType effect) ? FindCause(effect, owners) : throw new CommandException($"there is no ability or effect '{Ability}'");
        if (Enum.TryParse(Ability, true, out found)) (active, Ability) = (found, found.ToString());
        else Ability = (passive = Enum.Parse<TriggeredAbilityType>(Ability, true)).ToString();
        // What goes off later comes from an ability whose name it begins with.
        if (active is null && !owners.ContainsKey(Ability))
        {
            var first = owners.Keys.Where(name => Ability.StartsWith(name, StringComparison.Ordinal) && Enum.TryParse(name, out ActiveAbilityType _)).MaxBy(name => name.Length);
            if (first is not null) (prepared, By) = (Enum.Parse<ActiveAbilityType>(first), By ?? owners[first]);
        }
        By ??= owners.GetValueOrDefault(Ability) ?? throw new CommandException($"nobody has the ability '{Ability}'");
        battle = source.Create(Board, [By, "mirelAmarielle"], ["ferrantDrevanus", "vethruCorruskar", "vethruMorbicant", "vethruSkelmoth", "mirelVindrel"], PlayerType.Human);
        if (Crowd)
            foreach (var set in battle.Board.SpawnPointSets)
                if (set.SpawnPointGroups is [_, var others, ..])
                    foreach (var ((column, row), point) in _crowd.Zip(others.SpawnPoints)) (point.Column, point.Row) = (column, row);
        foreach (var unit in battle.Units)
        {
            (unit.Health, unit.Movement) = (unit.Health * Math.Max(1, Health), 9);
            var isBy = unit.Id == By || unit.Id.StartsWith(By + ":", StringComparison.Ordinal);
            unit.ActiveAbilities = isBy && (active ?? prepared) is { } ability ? [ability] : [];
            // Nothing else is to be seen beside it.
            if (active is null) unit.PassiveAbilities = isBy && prepared is null ? [passive] : [];
        }
        return base.Run();
    }

    /// <summary>Looks for it in battles that the computer plays.</summary>
    static string FindCause(EffectType effect, Dictionary<string, string> owners)
    {
        MixedBattleSource source = new(HeroLevel);
        CauseOfEffect cause = new(effect, owners);
        for (var seed = 0; seed < MostBattles && cause.Found == null; seed++) HeadlessBattle.Play(source, seed, verify: false, listener: cause);
        Console.WriteLine($"{effect} comes with {cause.Found ?? throw new CommandException($"nobody has caused the effect '{effect}' in {MostBattles} battles")}");
        return cause.Found;
    }

    sealed class CauseOfEffect(EffectType effect, Dictionary<string, string> owners) : IStreamListener
    {
        public string? Found;

        public void Action(StepType actionType, EntityId entityId, OrderedDictionary<TagKey, int> tags)
        {
            if (actionType != StepType.ReceiveEffect || tags[TagKey.Effect_Id] != (int)effect) return;
            if (tags.TryGetValue(TagKey.Effect_SourceActiveAbility, out var active)) Note($"{(ActiveAbilityType)active}");
            if (tags.TryGetValue(TagKey.Effect_SourceTriggeredAbility, out var passive)) Note($"{(TriggeredAbilityType)passive}");

            void Note(string ability)
            {
                if (Found == null && owners.ContainsKey(ability)) Found = ability;
            }
        }

        public void StartGroup(GroupType groupType, EntityId entityId, string? sourceId, EntityId? initialTarget) { }
        public void FinishGroup() { }
    }

    protected override void Open(World world)
    {
        var view = BattleScene.Open(battle, 1, speed: 1, autoPlay: active is null);
        if (active is not { } ability)
        {
            ShowWhenItHappens(world, view);
            return;
        }
        var (used, wait, turns) = (0, 0, 0);
        world.FrameEnded += () =>
        {
            if (view.Runner is not { } runner || runner.Match.GetState() is not { } state || !state.IsMatchRunning() || --wait > 0) return;
            var own = state.GetPlayers().First().Id;
            if (used > 0 || state.GetCurrentPlayerEntityId() != own) return;
            var caster = state.Get(state.Get(own)!.GetPlayerComponent()!.CurrentlyOwnedUnitIds).FirstOrDefault(unit => !unit.IsDead(state) && unit.GetComponent<ActiveAbilityComponent>().Abilities.Any(a => a.AbilityName == ability));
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
            if (uses.OrderByDescending(use => query.GetAdjacentUnits(use.target).Count).ThenByDescending(use => Far ? query.GetDistance(use.position.Tiles!, use.target.GetTiles(state)) : 0).Select(use => ((UnitPosition, IEntity)?)use).FirstOrDefault() is ({ } place, { } aim))
            {
                Console.WriteLine($"frame {Clock.Frame}: {By} uses {ability}");
                foreach (var message in InputBuilder.GenerateInputMessagesFromUnitAction(new(place, aim, ability), caster, caster.GetUnitPosition(state), skipFlags: false)) runner.Apply(message);
                used++;
                return;
            }
            view.GameViews.RunComputerActionsNow();
            wait = Lasting;
        };
    }

    /// <summary>Tells when it is shown, which is often long after the simulation got there. Captures begin then: frames before it are not drawn.</summary>
    void ShowWhenItHappens(World world, KalnMainView view)
    {
        HashSet<AbilityVisualsBase> told = [];
        var shown = Frames;
        if (Capture is not null) (Window.IsDrawn, Frames) = (false, LongestWait);
        world.FrameEnded += () =>
        {
            foreach (var unit in view.GameViews.GetAllUnitViews())
                foreach (var visuals in unit.Transform.SceneObject.GetInChildren<AbilityVisualsBase>(inactive: true))
                    // Some change the attack of their unit, which has their name then.
                    if (visuals.IsExecuting() && visuals.RootGroup.Source is { } source && (source == Ability || source.StartsWith(Ability + "_", StringComparison.Ordinal)) && told.Add(visuals))
                    {
                        Console.WriteLine($"frame {Clock.Frame}: {unit.UnitId} uses {Ability}");
                        if (!Window.IsDrawn) (Window.IsDrawn, Frames) = (true, Clock.Frame + shown);
                    }
        };
    }
}
