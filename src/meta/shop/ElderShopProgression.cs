/*
 * Lets the player turn shards of sufficiently advanced heroes into the elder shop's currency, and
 * unlocks that shop once such a hero exists. One eligibility rule, which reads the current
 * configuration, decides about unlocking, listing and selling, so a new configuration takes effect
 * with the next call. A sale changes the local resources first and then reports the hero and the
 * number sold to the server.
 */
using KalnCore;

namespace KalnMeta;

public sealed class ElderShopProgression(
    ElderShopDto elderShopConfigDto, IUnitProgression unitProgression, IResourceProgression resourceProgression, IFeatureUnlocker featureUnlocker,
    IGameEventService gameEventService, IProductProgression productProgression) : IElderShopProgression
{
    private ElderShopDto _elderShopConfigDto = elderShopConfigDto;

    public void UpdateConfig(ElderShopDto elderShopConfigDto) => _elderShopConfigDto = elderShopConfigDto;

    /// <summary>Unlocks the shop for players who already had an eligible hero when the shop was added to the game.</summary>
    public void Init()
    {
        if (!featureUnlocker.HasUnlockedElderShop() && HasAnyEligibleUnit()) featureUnlocker.UnlockElderShopLocally();
    }

    public void UnlockFeatureIfNecessaryAfterProgressionIndexChange(string unitId)
    {
        // The unlock check comes first, so progress made after the unlock does not ask for
        // merchant products again.
        if (featureUnlocker.HasUnlockedElderShop() || !IsUnitEligible(unitId)) return;
        featureUnlocker.UnlockElderShopLocally();
        productProgression.FetchMerchantProductsIfNeeded();
    }

    public bool HasAnyEligibleUnit()
    {
        using DisposableQMHashSet<string> unlocked = unitProgression.GetIdsOfUnlockedUnits();
        return unlocked.Any(IsUnitEligible);
    }

    public int GetAmountOfEligibleUnitsWithExcessShards() =>
        resourceProgression.GetAllAmountsOfCategory(ResourceCategory.Shards).Count(shards => shards.Value > 0 && IsUnitEligible(shards.Key));

    public List<EligibleUnitAndExcessShards> GetEligibleUnitsAndExcessShards()
    {
        using DisposableQMHashSet<string> unlocked = unitProgression.GetIdsOfUnlockedUnits();
        // The query is lazy and reads the pooled set, so it has to be run before the set is
        // disposed at the end of this method.
        return ListPool<EligibleUnitAndExcessShards>.Get(
            unlocked.Where(IsUnitEligible).Select(id => new EligibleUnitAndExcessShards(unitProgression.GetUnit(id), GetExcessShards(id))));
    }

    public ResourceAmount GetExcessShards(string unitId) =>
        new(ResourceCategory.Shards, unitId, resourceProgression.GetResourceAmount(ResourceCategory.Shards, unitId));

    /// <summary>
    /// Multiplies as long and caps the result, because an int could overflow. At a rate of 10, 3
    /// shards give 30, while 300,000,000 shards would give 3,000,000,000 and are capped at
    /// 2,147,483,647.
    /// </summary>
    public ResourceAmount ElderCurrencyGainedForSellingShards(int amountOfShards) =>
        new(ResourceType.elderShopCurrency, (int)Math.Min(int.MaxValue, (long)amountOfShards * _elderShopConfigDto.shardsToElderShopCurrencyConversionRate));

    public (ResourceAmount Shards, ResourceAmount Gained) SellShards(string unitId, int amountToSell)
    {
        int held = GetExcessShards(unitId).Amount;
        if (!featureUnlocker.UseElderShop() || !IsUnitEligible(unitId) || held == 0) return (GetExcessShards(unitId), new(ResourceType.elderShopCurrency, 0));
        // With 40 shards held, a request for 100 sells 40 and a negative one sells 0. The gain,
        // the deduction and the report all use this number, not the requested one.
        int sold = Math.Clamp(amountToSell, 0, held);
        ResourceAmount gained = ElderCurrencyGainedForSellingShards(sold);
        resourceProgression.ReduceResourceLocally(ResourceCategory.Shards, unitId, sold);
        resourceProgression.AddResourceLocally(gained);
        gameEventService.ConvertUnitShardsToElderShopCurrency(unitId, sold);
        // Reads the amount again after the deduction, so the caller gets what is left.
        return (GetExcessShards(unitId), gained);
    }

    public string? GetTutorialIdForAfterSeeingUnlockPopup() => _elderShopConfigDto.tutorialId1;
    public string? GetTutorialIdForWhenEnteringGameMode() => _elderShopConfigDto.tutorialId2;

    /// <summary>A locked hero is never eligible, because the player needs the shards to unlock him.</summary>
    private bool IsUnitEligible(string unitId) => unitProgression.HasUnitUnlocked(unitId) && unitProgression.GetProgressionLevel(unitId) >= _elderShopConfigDto.unitProgressionIndexNeeded;
}
