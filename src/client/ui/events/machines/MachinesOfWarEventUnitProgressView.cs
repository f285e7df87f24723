using Art;
using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>The event's machine with the player's shards and those needed to unlock it. A tap explains the machine.</summary>
public sealed class MachinesOfWarEventUnitProgressView : Behaviour
{
    private const float Portrait = 92, BarHeight = 44, PartSize = 58;

    private MenuSystems _menus = null!;
    private Image _portrait = null!;
    private SceneObject _unlocked = null!;
    private SceneObject _missing = null!;
    private Localize _aim = null!;
    private RectProgressBar _parts = null!;

    /// <param name="width">The width including the portrait.</param>
    public static MachinesOfWarEventUnitProgressView Create(EngineObject parent, MenuSystems? menus, float width)
    {
        var row = Row(parent, 10);
        var it = row.SceneObject.Add<MachinesOfWarEventUnitProgressView>();
        it._menus = menus!;
        it._portrait = Sign("engine", "white", row, Portrait);
        Shape.New<Image>("Frame", "frame.highlight", it._portrait).Stretch(-4, -4, -4, -4).RaycastTarget = false;
        var missing = Stack(row, 4);
        it._missing = missing.SceneObject;
        it._aim = Text("", "caption", missing).Rim().In("text").SceneObject.Add<Localize>();
        it._parts = Progress(missing, "bar.fill", BarHeight).Size(width - Portrait - 10, BarHeight).NameAtRest("UI/Sign_MachineShards");
        Picture(ThingArt.Get("shards", "rare"), it._parts, Align.MiddleLeft, -6, 0, PartSize, PartSize)
            .Explain(menus?.Player, () => menus?.Player.MachinesOfWarEventProgression.GetChosenUnit() is { } machine ? Reward.ForResource(ResourceCategory.Shards, machine, 1) : null);
        it._unlocked = Fact.Create("check", "green+20", row).SceneObject;
        it._unlocked.Get<Fact>()!.Say(false, "UI/MoW_Event_Unlocked");
        row.Tell(it.Explain);
        return it;
    }

    /// <param name="shards">The number of shards to show; null for the player's present one. After a battle it is the number before it, from which the view then counts.</param>
    public void Show(int? shards = null)
    {
        var player = _menus.Player;
        SceneObject.SetActive(player.MachinesOfWarEventProgression.GetChosenUnit() != null);
        if (player.MachinesOfWarEventProgression.GetChosenUnit() is not { } machine) return;
        _portrait.Sprite = RewardWidget.PictureOf(machine);
        var unit = player.UnitProgression.GetUnit(machine);
        var (costs, current) = MachinesOfWarCommandHelper.GetUnitUnlockCostsAndCurrentResources(unit, player.resourceProgression);
        if (costs is not { } needed) ShowUnitAsUnlocked();
        else ShowUnitUnlockProgress(needed, shards ?? current, unit.GetRarity() ?? default);
    }

    private void ShowUnitUnlockProgress(ResourceAmount unitUnlockCosts, int currentUnlockResourceAmount, UnitRarity rarity)
    {
        _unlocked.SetActive(false);
        _missing.SetActive(true);
        KalnLocalization.MachinesOfWar.CampaignViewUnitUnlockAtRarity(_aim, rarity);
        _parts.Init(unitUnlockCosts.Amount, updateText: true);
        _parts.ImmediatelySetValue(currentUnlockResourceAmount);
    }

    public void ShowUnitAsUnlocked()
    {
        _unlocked.SetActive(true);
        _missing.SetActive(false);
    }

    /// <summary>Counts up to the new number after a battle.</summary>
    public void AnimateProgressToValue(int newAmount, Action onFinished) => _parts.AnimateToValue(newAmount, onFinished);

    private void Explain()
    {
        var units = _menus.Player.UnitProgression;
        if (_menus.Player.MachinesOfWarEventProgression.GetChosenUnit() is { } machine) _menus.TooltipManager?.ShowBattlePreviewPopup_EnemyInfo(_portrait.SceneObject, MachinesOfWarCommandHelper.GetMachineOfRun(units, machine), null);
    }
}

public static class MachinesOfWarCommandHelper
{
    /// <summary>The machine for the run. Players who don't have it yet get one with all its abilities.</summary>
    public static IUnitModel GetMachineOfRun(IUnitProgression units, string id) => units.GetUnit(id) is var own && !own.IsLocked() ? own : new UnitModelWithOverride(
        own, Math.Max(units.ProgressionLevelNeededToUnlockPrimaryAbility(true), units.ProgressionLevelNeededToUnlockSecondaryAbility(true)), units, abilityLevel: new(1),
        lockedType: UnitLockedType.Unlocked);

    /// <summary>The rewards that can still be won in a battle, with the event's bonus on each reward while it lasts.</summary>
    public static List<PossibleReward> GetRewards(IMachinesOfWarEventProgression machines, int tier, int battle) => machines.GetRewardsForLocation(tier, battle).ConvertAll(it =>
    {
        if (it.Reward is not { } reward || machines.GetResourceBonusAmount(null, reward.Id, LootSource.MachinesOfWar) is not (> 0 and var more)) return it;
        return it with { Reward = reward.WithAmount(reward.Amount + more), MinAmount = it.MinAmount + more, MaxAmount = it.MaxAmount + more };
    });

    /// <returns>The cost is null for a machine that the player has.</returns>
    public static (ResourceAmount? UnitUnlockCosts, int Current) GetUnitUnlockCostsAndCurrentResources(IUnitModel unit, IResourceProgression resourceProgression)
    {
        if (!unit.IsLocked()) return (null, 0);
        foreach (var cost in unit.GetUnitProgressionChangeOrUnlockCosts()?.SelectMany(costs => costs) ?? [])
            if (cost.Category == ResourceCategory.Shards && cost.Id == unit.Id) return (cost, resourceProgression.GetResourceAmount(ResourceCategory.Shards, unit.Id));
        return (null, 0);
    }
}
