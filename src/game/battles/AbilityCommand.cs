using Engine;
using KalnBattle;
using KalnBattle.AI;
using KalnClient;

namespace Kaln;

/// <summary>One unit uses one ability, as soon as somebody is in reach: to look at how it is shown. A passive one shows itself when its time comes, with the computer at both sides.</summary>
public sealed class AbilityCommand : WindowCommand
{
    const int HeroLevel = 1, Lasting = 45;
    static readonly (int Column, int Row)[] _crowd = [(3, 5), (2, 5), (4, 5), (3, 6), (3, 4)];

    public override string Name => "ability";
    public override string Help => "shows one ability, active or passive, from its first frame on";
    [Argument("such as PlagueWind", "NAME")] public string Ability { get; set; } = "Heal";
    [Option("who uses it", "UNIT")] public string? By { get; set; }
    [Option("the battle's place in the first campaign", "N")] public int Board { get; set; } = 1;

    [Option("the turn in which it is used", "N")] public int Turn { get; set; } = 1;
    [Option("how many times their usual health the units have; 1 lets them die", "N")] public int Health { get; set; } = 20;

    [Option("the others stand close together, for what reaches many")] public bool Crowd { get; set; }

    [Option("from as far away as it can")] public bool Far { get; set; }

    ActiveAbilityType? active;
    TriggeredAbilityType passive;
    BattleConfiguration battle = null!;

    public override int Run()
    {
        if (Enum.TryParse(Ability, true, out ActiveAbilityType found)) (active, Ability) = (found, found.ToString());
        else if (Enum.TryParse(Ability, true, out passive)) Ability = passive.ToString();
        else throw new CommandException($"there is no ability '{Ability}'");
        var source = new ContentBattleSource(HeroLevel);
        var units = source.Content.Config.units;
        By ??= units.lineup.FirstOrDefault(unit => Has(unit.Value.activeAbilities, unit.Value.passiveAbilities)).Key
            ?? units.npc.FirstOrDefault(unit => Has(unit.Value.activeAbilities, unit.Value.passiveAbilities)).Key ?? throw new CommandException($"nobody has the ability '{Ability}'");
        battle = source.Create(Board, [By, "mirelAmarielle"], ["ferrantDrevanus", "vethruCorruskar", "vethruMorbicant", "vethruSkelmoth", "mirelVindrel"], PlayerType.Human);
        if (Crowd)
            foreach (var set in battle.Board.SpawnPointSets)
                if (set.SpawnPointGroups is [_, var others, ..])
                    foreach (var ((column, row), point) in _crowd.Zip(others.SpawnPoints)) (point.Column, point.Row) = (column, row);
        foreach (var unit in battle.Units)
        {
            (unit.Health, unit.Movement) = (unit.Health * Math.Max(1, Health), 9);
            var isBy = unit.Id == By || unit.Id.StartsWith(By + ":", StringComparison.Ordinal);
            unit.ActiveAbilities = isBy && active is { } ability ? [ability] : [];
            // Nothing else is to be seen beside it.
            if (active is null) unit.PassiveAbilities = isBy ? [passive] : [];
        }
        return base.Run();

        bool Has(List<string>? actives, List<string>? passives) => (active is null ? passives : actives)?.Contains(Ability) == true;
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

    void ShowWhenItHappens(World world, KalnMainView view)
    {
        var isHeard = false;
        world.FrameEnded += () =>
        {
            if (isHeard || view.Runner?.Match.GetState() is null) return;
            isHeard = true;
            view.Runner.Subscribe(new Listener(this));
        };
    }

    /// <summary>Tells when it happens in the simulation, which is a little ahead of what is shown.</summary>
    sealed class Listener(AbilityCommand command) : IStreamListener
    {
        public void StartGroup(GroupType groupType, EntityId entityId, string? sourceId, EntityId? initialTarget)
        {
            if (sourceId == command.Ability) Console.WriteLine($"frame {Clock.Frame}: {command.By} uses {command.Ability}");
        }

        public void FinishGroup() { }
        public void Action(StepType actionType, EntityId entityId, OrderedDictionary<TagKey, int> tags) { }
    }
}
