using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

public sealed partial class MenuSystems
{
    /// <summary>The improvement of a hero for which the player has left the battle's result.</summary>
    public HeroStep? StepAfterBattle { get; set; }
}

public enum HeroStepKind { Unlock = 0, Star = 1, Rank = 2, Upgrade = 3, Ability = 4 }

/// <summary>A way to improve a hero: at once, or when the player has more of a resource.</summary>
/// <param name="Has">How much the player has of the amount in <paramref name="Needs"/>.</param>
public sealed record HeroStep(string UnitId, HeroStepKind Kind, int Has, int Needs)
{
    public bool IsReady => Has >= Needs;

    /// <summary>Whether the player has just got some of the needed resource.</summary>
    public bool CameNearer { get; private init; }

    /// <summary>Finds one step for each hero. Steps that can be done now come first, then those to which the loot has contributed, then the nearest ones.</summary>
    /// <param name="won">The loot that the player has just got.</param>
    /// <param name="fighting">The heroes that fight. Their steps come first, before other heroes use up the resources. Only a hero that can be unlocked comes before them.</param>
    /// <remarks>An upgrade that several heroes could use goes to the one that is nearest to the next rank, and then to the one that gains most by it.</remarks>
    public static List<HeroStep> Find(UserProgression player, IReadOnlyList<LootReward> won, int count, IReadOnlyCollection<string>? fighting = null)
    {
        var units = player.UnitProgression;
        HashSet<string?> shards = [.. won.Where(it => it.Reward?.ResourceCategory == ResourceCategory.Shards).Select(it => it.Reward!.Id)];
        UpgradeClaims claims = new(player);
        using var all = units.GetAllUnits();
        var steps = all.Where(unit => !unit.IsMachineOfWar()).Select(unit => (Unit: unit, Step: Find(unit, player.resourceProgression, claims))).Where(it => it.Step is { Has: > 0 }).ToList();
        var gainOf = CompareGains(steps.Where(it => it.Step!.Kind == HeroStepKind.Upgrade).Select(it => it.Unit), claims);
        return
        [
            .. steps.OrderByDescending(it => it.Step!.IsReady).ThenByDescending(it => it.Step!.IsReady && (it.Step.Kind == HeroStepKind.Unlock || fighting?.Contains(it.Unit.Id) == true))
                .ThenByDescending(it => !it.Step!.IsReady && shards.Contains(it.Unit.Id)).ThenBy(it => it.Step!.IsReady ? (int)it.Step.Kind : 0)
                .ThenBy(it => it.Step!.Kind == HeroStepKind.Upgrade ? claims.GetMissing(it.Unit.Id) : 0).ThenByDescending(it => gainOf(it.Unit))
                .ThenByDescending(it => it.Step!.IsReady ? it.Unit.GetPower() : (float)it.Step.Has / it.Step.Needs).Select(it => it.Step! with { CameNearer = shards.Contains(it.Unit.Id) }).Take(count),
        ];
    }

    /// <summary>How many shards the player has and needs for the hero's next star or to unlock the hero. Null when the hero needs no more shards.</summary>
    public static (int Has, int Needs)? ShardsOf(IUnitModel unit, IResourceProgression resources) =>
        unit.GetUnitProgressionChangeOrUnlockCosts()?.SelectMany(costs => costs).FirstOrDefault(cost => cost.Category == ResourceCategory.Shards) is { Amount: > 0 } shards
            ? (resources.GetResourceAmount(shards.Category, shards.Id!), shards.Amount) : null;

    /// <summary>Compares heroes by what they gain from upgrades that can be applied now. Each upgrade counts 1 for the hero that gains most by it.</summary>
    private static Func<IUnitModel, float> CompareGains(IEnumerable<IUnitModel> units, UpgradeClaims claims)
    {
        var gains = units.SelectMany(unit => unit.GetUpgrades().Where(it => IsReadyFor(unit, it, claims)).Select(it => (Unit: unit.Id, it.UpgradeId, Gain: unit.GetUpgradeStat(it.Index)))).ToList();
        var most = gains.GroupBy(it => it.UpgradeId!).ToDictionary(it => it.Key, it => Math.Max(1, it.Max(gain => gain.Gain)));
        return unit => gains.Where(it => it.Unit == unit.Id).Sum(it => (float)it.Gain / most[it.UpgradeId!]);
    }

    /// <summary>
    /// The hero that should get an upgrade, directly or as part of another one: first a hero that can apply it at once, then the one nearest to the next rank, then the one that gains most.
    /// </summary>
    public static (IUnitModel? Unit, bool IsReady) FindWearer(UserProgression player, string upgradeId)
    {
        var (upgrades, claims) = (player.UpgradeProgression, new UpgradeClaims(player));
        return player.UnitProgression.GetUnlockedUnits().SelectMany(unit => unit.GetUpgrades().Where(it => !it.Applied && IsMadeOf(it.UpgradeId)).Select(it => (Unit: unit, IsReady: IsReadyFor(unit, it, claims), Gain: unit.GetUpgradeStat(it.Index))))
            .OrderByDescending(it => it.IsReady).ThenBy(it => claims.GetMissing(it.Unit.Id)).ThenByDescending(it => it.Gain).Select(it => (it.Unit, it.IsReady)).FirstOrDefault();

        bool IsMadeOf(string? id) => id == upgradeId || id != null && !upgrades.HasUpgrade(id) && upgrades.IsIngredientForCraftableUpgrade(id, upgradeId);
    }

    /// <summary>Whether the upgrade can be applied to the hero, and no other hero needs it more.</summary>
    private static bool IsReadyFor(IUnitModel unit, UnitUpgrade upgrade, UpgradeClaims claims) =>
        !upgrade.Applied && unit.CanUpgradeBeApplied(upgrade.Index) == OperationRequirements.Ready && !claims.IsKeptForOthers(unit.Id, upgrade.UpgradeId!);

    private static HeroStep? Find(IUnitModel unit, IResourceProgression resources, UpgradeClaims claims)
    {
        var isThere = unit.IsUnlocked();
        if (isThere && unit.IsPendingEvolveOrAscent()) return Ready(HeroStepKind.Star);
        if (isThere && unit.IsPendingPromotion()) return Ready(HeroStepKind.Rank);
        if (isThere && unit.GetUpgrades().Exists(it => IsReadyFor(unit, it, claims))) return Ready(HeroStepKind.Upgrade);
        if (isThere && (unit.CanAbilityBeUpgraded(true) == OperationRequirements.Ready || unit.CanAbilityBeUpgraded(false) == OperationRequirements.Ready)) return Ready(HeroStepKind.Ability);
        // Only shards are counted; battles bring everything else.
        if (ShardsOf(unit, resources) is not var (has, needs)) return null;
        HeroStep step = new(unit.Id, isThere ? HeroStepKind.Star : HeroStepKind.Unlock, has, needs);
        // A hero that has the shards but can't be promoted lacks something else, so that the step must not be called ready.
        return isThere && step.IsReady ? null : step;

        HeroStep Ready(HeroStepKind kind) => new(unit.Id, kind, 1, 1);
    }
}

/// <summary>Shows a <see cref="HeroStep"/>. A tap leads to the hero.</summary>
public sealed class HeroStepWidget : PoolableWidget
{
    private const float Face = 108;
    private Image _face = null!, _frame = null!;
    private TextLabel _name = null!, _text = null!;
    private RectProgressBar _bar = null!;
    private SceneObject _go = null!;
    private HeroStep _step = null!;
    private Action<HeroStep> _onTap = null!;

    public void Show(HeroStep step, Action<HeroStep> onTap)
    {
        (_step, _onTap) = (step, onTap);
        this.Style(step.IsReady ? "line.gold" : "line");
        _face.Sprite = RewardWidget.PictureOf(step.UnitId);
        _frame.Style(step.IsReady ? "frame.highlight" : "frame");
        _name.Say(KalnLocalization.Units.UnitShortNameTerm(step.UnitId));
        _text.Say($"UI/HeroStep_{step.Kind}_{(step.IsReady ? "Ready" : "Near")}", ("AMOUNT", step.Needs - step.Has));
        _bar.SceneObject.SetActive(!step.IsReady);
        _go.SetActive(step.IsReady);
        if (step.IsReady) return;
        _bar.Init(step.Needs, updateText: true);
        _bar.ImmediatelySetValue(step.Has);
    }

    protected override void Build()
    {
        this.AsRow(20, "line");
        _face = Shape.New<Image>("Face", "", this).Size(Face, Face);
        _frame = Shape.New<Image>("Frame", "frame", _face).Stretch(-3, -3, -3, -3);
        var middle = Pieces.Stack(this, 4).Grow();
        _name = Pieces.Text("", "heading", middle);
        _text = Pieces.Text("", "body", middle).In("muted+30");
        _bar = Pieces.Progress(middle, "bar.fill.green");
        _go = Pieces.Act("UI/HeroStep_Go", "button.green", this, () => _onTap(_step), "up").SceneObject;
        this.Tap(() => _onTap(_step));
    }
}
