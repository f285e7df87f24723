/*
 * Creates the stamina and stamina shop progressions on first access and keeps each in its
 * property's backing field, so later reads return the same object.
 */
namespace KalnMeta;

public partial interface IPlayerFeatures
{
    IStaminaProgression staminaProgression { get; }
    IStaminaShopProgression StaminaShopProgression { get; }
}

public partial class UserProgression
{
    /// <summary>
    /// The constructor reads the global values once; the Config callback hands over newer ones
    /// without replacing the object.
    /// </summary>
    public IStaminaProgression staminaProgression => field ??= Make(
        () => new StaminaProgression(Data.energy, playerProgression, Config.globalValues, _services.Quests, _services.Logger),
        it => new() { Config = config => it.UpdateConfig(config.globalValues), Reset = it.SetStartStateToNow });

    /// <summary>
    /// Takes two config parts, so the callback must pass both on; unlike for stamina, no Reset is
    /// given.
    /// </summary>
    public IStaminaShopProgression StaminaShopProgression => field ??= Make(
        () => new StaminaShopProgression(
            Data.staminaShop, _services.Save, productsProgression, _services.Server, Config.shop.staminaShopTiers, Config.globalValues),
        it => new() { Config = config => it.UpdateConfig(config.shop.staminaShopTiers, config.globalValues) });
}
