/*
 * Pins the bundle names, asset names and paths that NamingConventions builds, by comparing a list
 * of expected strings with a list of calls. The two are matched by position, so a new case needs
 * its string and its call at the same index.
 */
using KalnBattle;

namespace KalnClient.Tests;

/// <summary>
/// An id turns into small letters in a bundle name, as Skull_Red does in emblems/skull_red, but
/// keeps its case in an asset name, as in ui_icon_guild_Skull_Red. Hex tiles are asked for from
/// zero and named from one, with at least two digits: 0 gives 01 and 99 gives 100.
/// </summary>
public class NamingConventionsTests
{
    /// <summary>Packages are written in small letters, what lies in them as its id is.</summary>
    [Fact]
    public void WhatServersDeliverIsFoundByItsName() => Assert.Equal(
        [
            "boards/tutorial/tutorial_intro_2", "tutorial", "emblems/skull_red", "ui_icon_guild_Skull_Red", "languages/pt-br", "YlexLanguages_pt-BR", "Assets/Localization/YlexLanguagesManifest.asset",
            "guildboss/defeated/vharrnpc", "vharrNpc_Defeated", "offera_sarmaalmoric", "loadingscreens/tips/cover", "videos/first", "headlines/news", "Hex_S2_Grass_01", "Hex_S2_Grass_100",
        ],
        [
            NamingConventions.Board.BoardBundleName("Tutorial_Intro_2"), NamingConventions.Board.BoardBundleName("Tutorial"), NamingConventions.Guild.GuildEmblemBundleName("Skull_Red"),
            NamingConventions.Guild.GuildEmblemAssetName("Skull_Red"), NamingConventions.AssetBundles.LanguageSourceAssetBundleName("pt-BR"),
            NamingConventions.AssetBundles.LanguageSourceAssetName("pt-BR", false), NamingConventions.AssetBundles.LanguageManifestAssetPath(),
            NamingConventions.Guild.GuildBossDefeatedAssetBundleName("vharrNpc"), NamingConventions.Guild.GuildBossDefeatedAssetName("vharrNpc"),
            NamingConventions.AssetBundles.OfferIdUnitBundleName("offerA", "sarmaAlmoric"), NamingConventions.AssetBundles.TipsImageAssetBundleName("Cover"),
            NamingConventions.AssetBundles.VideoBundleName("First"), NamingConventions.AssetBundles.HeadlineBundleName("News"),
            NamingConventions.Board.HexTileName("Grass", 2, 0), NamingConventions.Board.HexTileName("Grass", 2, 99),
        ]);
}
