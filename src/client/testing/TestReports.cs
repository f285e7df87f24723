using System.Globalization;
using System.Text;
using System.Xml;

namespace KalnClient;

/// <summary>How a test went.</summary>
/// <param name="Fault">None where all went well. Its first line says what was wrong.</param>
/// <param name="Log">What happened on the way.</param>
public sealed record TestReport(string Name, TimeSpan Duration, string? Fault, string Log);

/// <summary>What a run of tests tells at its end.</summary>
public static class TestReports
{
    public static readonly string Delimeter = new('-', 80);

    public static string ToText(string suite, DateTime began, IReadOnlyList<TestReport> reports) => ToText(began, (suite, reports));

    public static string ToText(DateTime began, params (string Name, IReadOnlyList<TestReport> Reports)[] suites)
    {
        var reports = suites.SelectMany(it => it.Reports).ToList();
        var (took, passed) = (DateTime.Now - began, reports.Count(it => it.Fault == null));
        var result = $"TEST RESULTS: {Text(100.0 * passed / Math.Max(1, reports.Count), "0.000")}% = {passed}/{reports.Count}";
        return string.Join('\n', (string[])
        [
            Delimeter, $"TESTS DURATION: {took:hh\\:mm\\:ss}", $"TESTS DURATION TOTALSECONDS: {Text(took.TotalSeconds, "0.###")}", Delimeter, "ALL UI TESTS FINISHED", Delimeter,
            .. passed == reports.Count && passed > 0 ? (string[])["ALL UI TESTS PASSED", Delimeter] : [], result,
            .. suites.SelectMany(suite => suite.Reports.Select(it => $"\t\t{(it.Fault == null ? "OK    " : "FAILED")} : {suite.Name}.{it.Name} ({Seconds(it.Duration.TotalSeconds)}s){(it.Fault == null ? "" : $" {it.Fault.Split('\n')[0]}")}")
                .Prepend($"\tTest Fixture : {suite.Name}")), Delimeter, result,
            $"TESTS - {(reports.Count == 0 ? "NO TEST HAS RUN" : passed == reports.Count ? "ALL TESTS COMPLETED SUCCESSFULLY" : "TESTS FAILED")} IN {(int)reports.Sum(it => it.Duration.TotalSeconds)}s",
        ]);
    }

    /// <summary>In the form that build servers show.</summary>
    /// <param name="took">None counts the tests alone.</param>
    public static void Write(string file, string suite, DateTime began, IReadOnlyList<TestReport> reports, TimeSpan? took = null)
    {
        // Some readers take a mark at the beginning for text.
        using var to = XmlWriter.Create(file, new() { Indent = true, Encoding = new UTF8Encoding(encoderShouldEmitUTF8Identifier: false) });
        to.WriteStartElement("testsuite");
        foreach (var (name, value) in ((string, string)[])
                 [
                     ("name", suite), ("tests", Text(reports.Count)), ("skipped", "0"), ("failures", Text(reports.Count(it => it.Fault != null))), ("errors", "0"),
                     ("timestamp", began.ToString("yyyy-MM-ddTHH:mm:ss", CultureInfo.InvariantCulture)), ("time", Seconds(took?.TotalSeconds ?? reports.Sum(it => it.Duration.TotalSeconds))),
                 ]) to.WriteAttributeString(name, value);
        foreach (var it in reports)
        {
            to.WriteStartElement("testcase");
            to.WriteAttributeString("name", it.Name);
            to.WriteAttributeString("classname", suite);
            to.WriteAttributeString("time", Seconds(it.Duration.TotalSeconds));
            if (it.Fault is { } fault)
            {
                to.WriteStartElement("failure");
                to.WriteAttributeString("message", Readable(fault.Split('\n')[0]));
                to.WriteString(Readable(fault));
                to.WriteEndElement();
            }
            to.WriteElementString("system-out", Readable(it.Log));
            to.WriteEndElement();
        }
        to.WriteEndElement();
    }

    /// <summary>Whatever is logged can stand in it, but not all that exists can stand in such a file.</summary>
    private static string Readable(string text) => string.Concat(text.Select(it => XmlConvert.IsXmlChar(it) ? it : '?'));
    private static string Text(int number) => number.ToString(CultureInfo.InvariantCulture);
    private static string Text(double number, string format) => number.ToString(format, CultureInfo.InvariantCulture);
    internal static string Seconds(double number) => Text(number, "0.000");
}
