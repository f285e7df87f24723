/*
 * Checks the project's Json helper and converters, which are built on Newtonsoft.Json.
 * Enumerations are read with a fallback or strictly as numbers, identifier types appear as plain
 * texts and dictionary keys, and broken text is both logged and thrown. Small private types carry
 * the converter attributes and start values that the tests need.
 */
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace KalnCore.Tests;

public class JsonTests
{
    /// <summary>
    /// Unknown is 5 and not the default 0, so a fallback can be told from a field that was never
    /// set.
    /// </summary>
    private enum Kind { Unknown = 5, Hero = 0, Boss = 1 }

    private sealed class Record
    {
        [JsonConverter(typeof(DefaultEnumJsonParser), Kind.Unknown)] public Kind Kind;
        [JsonConverter(typeof(EnumIntJsonConverter<Kind>))] public Kind Number;
        public int After { get; set; }
    }

    private sealed class Ids
    {
        /// <summary>
        /// Both fields start with "x", so a null in the text must visibly overwrite them.
        /// </summary>
        public OfferConfigId Plain = new("x");
        public OfferConfigId? Optional = new("x");
    }

    [Theory]
    [InlineData("\"Boss\"", 1)]
    [InlineData("1", 1)]
    [InlineData("\"Ghost\"", 5)]
    [InlineData("null", 5)]
    [InlineData("{\"a\":[1,2]}", 5)]
    [InlineData("[\"Boss\"]", 5)]
    [InlineData("1.5", 5)]
    public void AnUnknownMemberBecomesTheFallbackAndTheRestIsRead(string token, int expected)
    {
        // An unreadable value has to be consumed whole. If the reader stopped inside {"a":[1,2]},
        // the rest would be misread and After would not be 3.
        var record = Json.DeserializeObject<Record>($"{{\"Kind\":{token},\"After\":3}}", "")!;
        Assert.Equal(((Kind)expected, 3), (record.Kind, record.After));
    }

    [Fact]
    public void EnumerationsAreWrittenByNameOrNumberAsDeclared()
    {
        Assert.Equal("""{"Kind":"Boss","Number":5,"After":0}""", Json.SerializeObject(new Record { Kind = Kind.Boss, Number = Kind.Unknown }));
        Assert.Equal(Kind.Boss, Json.DeserializeObject<Record>("""{"Number":1}""", "")!.Number);
        // The number converter has no fallback: a name or null is an error.
        Assert.ThrowsAny<Exception>(() => Json.DeserializeObject<Record>("""{"Number":"Boss"}""", ""));
        Assert.ThrowsAny<Exception>(() => Json.DeserializeObject<Record>("""{"Number":null}""", ""));
    }

    [Fact]
    public void IdentifiersAreTextsAndKeys()
    {
        var byOffer = new Dictionary<OfferGUID, int> { [new OfferGUID("abc")] = 1 };
        Assert.Equal("""{"abc":1}""", Json.SerializeObject(byOffer));
        // An OfferGUID is found regardless of case, whereas two OfferConfigId values that differ
        // in case are different.
        Assert.Equal(1, Json.DeserializeObject<Dictionary<OfferGUID, int>>("""{"ABC":1}""", "")![new OfferGUID("abc")]);
        Assert.NotEqual(new OfferConfigId("ABC"), new OfferConfigId("abc"));

        var read = Json.DeserializeObject<Ids>("""{"Plain":null,"Optional":null}""", "")!;
        Assert.Null(read.Optional);
        // The field that can't be null gets the default value instead, whose hash code must work
        // without a text.
        Assert.True(read.Plain.IsNullOrEmpty());
        Assert.Equal(0, read.Plain.GetHashCode());
        Assert.Equal("""{"Plain":null,"Optional":null}""", Json.SerializeObject(read));
        // A bare number is taken as its text, but an object can't become an identifier.
        Assert.Equal("42", Json.DeserializeObject<Ids>("""{"Plain":42}""", "")!.Plain.GetStringValue());
        Assert.Throws<JsonSerializationException>(() => Json.DeserializeObject<Ids>("""{"Plain":{}}""", ""));
        Assert.Equal(("[OfferGUID:\"abc\"]", "[OfferGUID:null]"), (new OfferGUID("abc").ToString(), default(OfferGUID).ToString()));
    }

    /// <summary>
    /// Zero and false are values and not empty, and so is an array with one element, even if that
    /// is 0.
    /// </summary>
    [Theory]
    [InlineData("[]", true)]
    [InlineData("{}", true)]
    [InlineData("\"\"", true)]
    [InlineData("null", true)]
    [InlineData("0", false)]
    [InlineData("false", false)]
    [InlineData("[0]", false)]
    public void EmptyTokens(string json, bool empty) => Assert.Equal(empty, JToken.Parse(json).IsNullOrEmpty());

    [Fact]
    public void DefaultsAndDatesAreWrittenAsAsked()
    {
        Assert.Equal("{}", Json.SerializeIgnoreDefaults(new { number = 0, text = (string?)null }));
        var date = new { at = DateTime.UnixEpoch };
        try
        {
            // The setting is static and affects SerializeIgnoreDefaults but not SerializeObject,
            // as the two results show. It is put back in the finally block so that other tests
            // don't inherit it.
            Json.DateFormatHandling = DateFormatHandling.MicrosoftDateFormat;
            Assert.Equal("""{"at":"\/Date(0)\/"}""", Json.SerializeIgnoreDefaults(date));
            Assert.Equal("""{"at":"1970-01-01T00:00:00Z"}""", Json.SerializeObject(date));
        }
        finally
        {
            Json.DateFormatHandling = DateFormatHandling.IsoDateFormat;
        }
    }

    [Fact]
    public void BrokenTextIsReportedWithItsHintAndFails()
    {
        using var log = new RecordedLog();
        // The text ends before the value. The caller gets the exception, and the log gets a single
        // line with the hint "units".
        Assert.ThrowsAny<JsonException>(() => Json.DeserializeObject<Record>("{\"Kind\":", "units"));
        Assert.StartsWith("Error Failed to deserialize object units because: ", Assert.Single(log.Lines));
    }
}
