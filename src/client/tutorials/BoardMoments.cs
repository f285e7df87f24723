using Engine;
using KalnBattle;

namespace KalnClient;

/// <summary>Finds the units and tiles at which tutorials point during a battle. Each is only found while the player can follow the advice.</summary>
internal static class BoardMoments
{
    /// <summary>Returns the control that has to be pressed for an advice about the right moment.</summary>
    public static TutorialType ControlOf(TutorialType type) => type switch
    {
        TutorialType.IdleEndTurnButton => TutorialType.EndTurnButton,
        TutorialType.AbilityToChoose => TutorialType.AbilitySelectionButton,
        TutorialType.GuildWarLineUps => TutorialType.GuildWarLineUpButton,
        _ => type,
    };

    public static TutorialElement? Find(TutorialType type, string? which)
    {
        // A tutorial can only point at something while it is the player's turn.
        if (SceneObject.FindAll<KalnMainView>().FirstOrDefault() is not { GameViews: { } views, Runner: { } runner, Query: { } query }
            || !SceneObject.FindAll<EndTurnButton>().Any(it => it.IsVisible)) return null;
        var state = runner.Match.GetState();
        var units = views.GetAllUnitViews().Where(it => !it.IsDowned()).ToList();
        var enemies = units.FindAll(it => !it.IsFriend);
        var usable = query.GetUsableUnitsFor(query.GetCurrentPlayerEntityId()).Select(it => it.Id).ToHashSet();
        var own = units.Where(it => it.IsFriend && usable.Contains(it.Id)).OrderBy(it => state.Get(it.Id)!.DidFinishMoving()).ToList();
        var fresh = own.FindAll(it => state.Get(it.Id)!.DidntFinishMoveDidntAttack());
        var chosen = own.Find(it => it.Id == query.SelectedUnit?.Id);
        return type switch
        {
            TutorialType.OwnUnit => MarkFirst(own),
            TutorialType.EnemyUnit => MarkFirst(enemies),
            TutorialType.MovementTile => FindTile(),
            TutorialType.UnitToChoose => chosen == null ? MarkFirst(fresh) : null,
            // The chosen unit may have moved already.
            TutorialType.OtherUnitToChoose => fresh.Count < units.Count(it => it.IsFriend) && !fresh.Contains(chosen!) ? MarkFirst(fresh) : null,
            TutorialType.IdleEndTurnButton => own.Count == 0 ? TutorialElements.Find(TutorialType.EndTurnButton, null) : null,
            TutorialType.Strike => FindStrike(),
            // Only units that can still move away from the mark count.
            TutorialType.MarkedUnit => own.Find(it => !state.Get(it.Id)!.DidFinishMoving() && IsMarked(it.Id)) is { } marked ? Mark(marked.Transform, which) : null,
            TutorialType.MarkedTile => views.GetAllTiles().Where(it => IsMarked(it.Id)).MinBy(it => own.Select(unit => Vector3.Distance(unit.Position, it.Position)).DefaultIfEmpty().Min()) is { } tile
                ? Mark(tile.Transform, which) : null,
            // Abilities for friends do not count.
            TutorialType.AbilityStrike => chosen != null && query.GetOrSelectedAbility(state.Get(chosen.Id)!) is
                { IsActiveAbilityAndNotRegularAttack: true, ActiveAbility.IsEnemyTargeting: true } ability
                && TargetsOf(chosen, ability) is [var nearest, ..] ? Mark(nearest.Transform, nearest.UnitId) : null,
            TutorialType.UnitWithAbility => chosen != null && AbilityOf(chosen) != null ? null : MarkFirst(own.Where(it => AbilityOf(it) != null)),
            TutorialType.AbilityToChoose => chosen != null && AbilityOf(chosen) is { } ability && query.GetOrSelectedAbility(state.Get(chosen.Id)!)?.Id != ability.Id
                ? SceneObject.FindAll<AbilitySelectionHudImage>().Where(it => it.Ability?.Id == ability.Id).Select(it => it.Get<TutorialElement>()!).FirstOrDefault(TutorialElements.IsReachable) : null,
            _ => null,
        };

        bool IsMarked(EntityId id) => Enum.TryParse(which, out EffectType mark) && state.Get(id)?.HasEffect(state, mark, onlyActive: false) == true;

        TutorialElement? MarkFirst(IEnumerable<AUnitView> among) =>
            among.FirstOrDefault(it => string.IsNullOrEmpty(which) || it.UnitId == which || UnitNamingConventions.GetUnitIdWithoutLevel(it.UnitId) == which) is { } unit ? Mark(unit.Transform, unit.UnitId) : null;

        TutorialElement? FindTile()
        {
            // The tile that was chosen, or else one towards the enemy.
            var tiles = views.GetAllTiles();
            var tile = tiles.Find(it => it.ShowsConfirm) ?? tiles.Where(it => it.ShowsMove).MinBy(it => enemies.Select(enemy => Vector3.Distance(enemy.Position, it.Position)).DefaultIfEmpty().Min());
            return tile == null ? null : Mark(tile.Transform, null);
        }

        // Returns a unit that can attack, or a target once such a unit is chosen.
        TutorialElement? FindStrike() => chosen != null && TargetsOf(chosen, query.GetOrSelectedAbility(state.Get(chosen.Id)!)) is [var nearest, ..] ? Mark(nearest.Transform, nearest.UnitId)
            : MarkFirst(own.Where(it => it != chosen && TargetsOf(it, query.GetOrSelectedAbility(state.Get(it.Id)!)).Count > 0));

        // Returns an ability against enemies that has a target now; null if there is none.
        IUnitAbility? AbilityOf(AUnitView unit) => unit.StillUsableActiveAbilities().Find(ability =>
            ability is { IsActiveAbilityAndNotRegularAttack: true, IsInCooldown: false, ActiveAbility.IsEnemyTargeting: true } && TargetsOf(unit, ability).Count > 0);

        List<AUnitView> TargetsOf(AUnitView unit, IUnitAbility? ability)
        {
            if (ability?.ActiveAbility is not { } active) return [];
            var targets = query.GetAllValidTargetsFromAllPossibleMovementTiles(state.Get(unit.Id)!, active.Type).AllTargets.Select(it => it.Id).ToHashSet();
            // Enemies that the attack would certainly kill come first, as the player sees that mark.
            return [.. enemies.Where(it => targets.Contains(it.Id)).OrderBy(it => unit != chosen || !it.ShowsCertainDeath).ThenBy(it => Vector3.Distance(it.Position, unit.Position))];
        }

        TutorialElement Mark(Transform? at, string? id)
        {
            var element = at!.GetOrAddComponent<TutorialElement>();
            (element.TypeId, element.DynamicId) = (type, id);
            return element;
        }
    }
}
